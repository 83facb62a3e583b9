#include "game/common/characters/interior_character_facing_direction.h"

#include "runtime/fields.h"

namespace Pellory {

void InteriorCharacterFacingDirection::Describe(Fields<InteriorCharacterFacingDirection>& fields) {
    fields.Add("lookDirection", &InteriorCharacterFacingDirection::lookDirection);
}

} // namespace Pellory
