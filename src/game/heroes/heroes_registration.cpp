#include "game/heroes/heroes_registration.h"

#include "engine/data/type_registry.h"
#include "game/heroes/ui/hero_badges.h"
#include "game/heroes/ui/hero_cheat_provider.h"

namespace Pellory {

void RegisterHeroesTypes(TypeRegistry& registry) {
    registry.Add<HeroCheatProvider>();
    registry.Add<AwayHeroBadgeDataSource>()
        .Add<HeroHealTimerMenuButtonBadgeDataSource>()
        .Add<RoomyHealBadgeDataSource>()
        .Add<UnassignedHeroBadgeDataSource>()
        .Add<UnassignedRoomyFloorBadgeDataSource>()
        .Add<UpgradableHeroBadgeDataSource>();
}

} // namespace Pellory
