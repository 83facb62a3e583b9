/*
 * Registers the component and exposes its direction as the field "lookDirection", so each model
 * can have its own; without a value it stays (0, 0, -1).
 */
#include "game/common/characters/interior_character_facing_direction.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void InteriorCharacterFacingDirection::Describe(Fields<InteriorCharacterFacingDirection>& fields) {
    fields.Add("lookDirection", &InteriorCharacterFacingDirection::lookDirection);
}

const Registration interiorCharacterFacingDirection([](TypeRegistry& types) {
    types.Add<InteriorCharacterFacingDirection>();
});

} // namespace Pellory
