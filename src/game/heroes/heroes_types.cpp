/*
 * Adds the hero cheat provider to the type registry that the caller passes in.
 */
#include "game/heroes/heroes_types.h"

#include "engine/data/type_registry.h"
#include "game/heroes/hero_cheat_provider.h"

namespace Pellory {

void RegisterHeroesTypes(TypeRegistry& registry) {
    registry.Add<HeroCheatProvider>();
}

} // namespace Pellory
