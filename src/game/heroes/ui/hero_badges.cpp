/*
 * Works out the numbers on the badges about heroes. Each source names the data it depends on in
 * `Observe` and derives its count afresh from the stores in `UpdateBadgeCount`, keeping no state
 * of its own. Some sources count heroes by passing one of the conditions below to
 * `CountValidHeroes`, while others only switch between 0 and 1.
 */
#include "game/heroes/ui/hero_badges.h"

#include "engine/data/type_registry.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/player_balances.h"

namespace Pellory {
namespace {

// Takes a plain function pointer, so a condition can't capture anything and must judge by the hero
// alone. Invalid hero types are dropped before the condition runs.
int CountValidHeroes(bool (*isCounted)(const UserHero&)) {
    int count = 0;
    for (const auto& [heroType, hero] : HeroStore::Instance().userHeroes) {
        if (HeroService::IsHeroTypeValid(heroType) && isCounted(*hero))
            ++count;
    }
    return count;
}

// An active hero without a post qualifies, and so does a type that can be hired now. A hero who
// meets both conditions still counts once.
bool WaitsForRoom(const UserHero& hero) {
    return (hero.active && !UserHeroExtension::IsPosted(hero)) || HeroService::CanHireHeroType(hero.heroType);
}

// Being posted matters only for gaining a level or tier. A hero who can be hired counts without
// it.
bool IsUpgradable(const UserHero& hero) {
    return HeroService::CanHireHeroType(hero.heroType) ||
           (UserHeroExtension::IsPosted(hero) &&
            (UserHeroExtension::CanUpgradeLevel(hero) || UserHeroExtension::CanTierUp(hero)));
}

bool IsAnyUnseenHeroHurtAtHome() {
    const HashSet<int>& seenHeroTypes = HeroStore::Instance().AcknowledgedHeroesForHealing();
    for (const auto& [heroType, hero] : HeroStoreUtils::GetHiredHeroes()) {
        if (!seenHeroTypes.Contains(heroType) && UserHeroExtension::IsHome(*hero) &&
            HeroBadgeUtility::IsAtLowHealth(*hero))
            return true;
    }
    return false;
}

} // namespace

// `Observe` and the counts use `Instance()` on stores without a check, so these must exist first.
bool HeroBadgeDataSource::CanObserve() const {
    return HeroStore::TryInstance() && CityStore::TryInstance() && ItemStore::TryInstance();
}

void HeroBadgeDataSource::Observe() {
    Watch(HeroStore::Instance().userHeroes);
}

void AwayHeroBadgeDataSource::UpdateBadgeCount() {
    SetCount(CountValidHeroes(&UserHeroExtension::IsAway));
}

void HeroHealTimerMenuButtonBadgeDataSource::Observe() {
    HeroBadgeDataSource::Observe();
    Watch(HeroStore::Instance().heroHealingTimers);
}

void HeroHealTimerMenuButtonBadgeDataSource::UpdateBadgeCount() {
    const bool isAnyHealing = !HeroStore::Instance().heroHealingTimers.IsEmpty();
    SetCount(!isAnyHealing && HeroService::GetUserHeroNeedingHealing().mostUrgent ? 1 : 0);
}

void RoomyHealBadgeDataSource::Observe() {
    HeroBadgeDataSource::Observe();
    // The acknowledged heroes decide who is unseen, so a change to them needs a recount even if no
    // hero changes.
    Watch(HeroStore::Instance().acknowledgedHeroesForHealingObservable);
}

void RoomyHealBadgeDataSource::UpdateBadgeCount() {
    SetCount(HeroService::HasFreeHealingSlot() && IsAnyUnseenHeroHurtAtHome() ? 1 : 0);
}

void UnassignedHeroBadgeDataSource::Observe() {
    HeroBadgeDataSource::Observe();
    Watch(CityStore::Instance().userLands);
}

void UnassignedHeroBadgeDataSource::UpdateBadgeCount() {
    const int emptyBedrooms = static_cast<int>(CityService::EmptyPostableUserLands().size());
    // Three waiting heroes and two empty rooms give 2. The cast above gives `std::min` two
    // arguments of the same type.
    SetCount(std::min(emptyBedrooms, CountValidHeroes(&WaitsForRoom)));
}

void UnassignedRoomyFloorBadgeDataSource::Observe() {
    HeroBadgeDataSource::Observe();
    Watch(CityStore::Instance().userLands);
    // `CanObserve` doesn't require the layer manager, so it may be absent here. Changes of floor
    // then go unwatched, and the count assumes floor 0, which lies below the first floor with
    // rooms.
    if (HomeSceneLayerManager* layers = HomeSceneLayerManager::TryInstance())
        Watch(layers->currentLayerObservable);
}

void UnassignedRoomyFloorBadgeDataSource::UpdateBadgeCount() {
    const HomeSceneLayerManager* layers = HomeSceneLayerManager::TryInstance();
    const int currentFloor = layers ? layers->CurrentLayer() : 0;
    const HashSet<int> floorsWithEmptyBedroom = FloorsWithEmptyBedroom();
    // With empty rooms on floors 1 and 2, this is false on floor 1 but true on floor 3.
    const bool isOnlyElsewhere = !floorsWithEmptyBedroom.IsEmpty() && !floorsWithEmptyBedroom.Contains(currentFloor);
    SetCount(isOnlyElsewhere && CountValidHeroes(&WaitsForRoom) > 0 ? 1 : 0);
}

HashSet<int> UnassignedRoomyFloorBadgeDataSource::FloorsWithEmptyBedroom() {
    HashSet<int> floors;
    // The lands fill the floors in this order.
    int roomIndex = 0;
    for (const Ref<UserLandState>& land : CityService::PostableUserLands()) {
        // Integer division groups the rooms by four: indices 0 to 3 are on floor 1, and index 5
        // gives 1 + 5 / 4 = 2. Occupied rooms advance the index too, because they take up a place
        // on their floor.
        if (UserLandStateExtension::IsEmpty(*land))
            floors.Add(START_ROOMY_FLOOR + roomIndex / ROOMS_PER_FLOOR);
        ++roomIndex;
    }
    return floors;
}

void UpgradableHeroBadgeDataSource::Observe() {
    HeroBadgeDataSource::Observe();
    Watch(CityStore::Instance().userLands, HeroStore::Instance().heroTierTimers, PlayerBalances);
}

void UpgradableHeroBadgeDataSource::UpdateBadgeCount() {
    // Without any room the badge stays at 0, even if a hero could be hired.
    SetCount(CityService::PostableUserLands().empty() ? 0 : CountValidHeroes(&IsUpgradable));
}

const Registration heroBadges([](TypeRegistry& types) {
    types.Add<AwayHeroBadgeDataSource>()
        .Add<HeroHealTimerMenuButtonBadgeDataSource>()
        .Add<RoomyHealBadgeDataSource>()
        .Add<UnassignedHeroBadgeDataSource>()
        .Add<UnassignedRoomyFloorBadgeDataSource>()
        .Add<UpgradableHeroBadgeDataSource>();
});

} // namespace Pellory
