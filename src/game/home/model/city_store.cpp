/*
 * Merges the server's answers about lands, explorations and constructions into three observable
 * dictionaries. Partial answers arrive through the response hooks, and a whole game state passes
 * through the same three methods within one transaction. The constructor also registers the
 * drivers, timer managers, prerequisite factories and notification producers that work with this
 * data.
 */
#include "game/home/model/city_store.h"

#include "app/achievements/achievement_controller.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/game_state.h"
#include "game/core/util/store_updates.h"
#include "game/home/model/building_construction_notification_producer.h"
#include "game/home/model/construction_speedup_token_consumption_controller.h"
#include "game/home/model/home_attribute_driver.h"
#include "game/home/model/home_timers.h"
#include "game/home/ui/city_toast_producer.h"
#include "game/home/ui/home_prerequisites.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {
namespace {

template <class Timer>
void MergeTimers(const CityStore::Update<Timer>& update, ObservableDictionary<int64_t, Ref<Timer>>& timers) {
    // An update without a value leaves the timers as they are.
    if (update)
        ApplyPartialUpdate(timers, *update);
}

// Runs for each land that is stored, even if its level is unchanged, so the same level can be
// reported repeatedly. A town hall without a level reports nothing.
void UnlockAchievementsIfTownhall(const UserLandState& land) {
    AchievementController* achievements = AchievementController::TryInstance();
    if (achievements && land.buildingId == CityStore::TOWNHALL_BUILDING_ID && land.buildingLevel)
        achievements->TryUnlock("living_room_level", *land.buildingLevel);
}

// The fold registers one new factory per type, from left to right, under the `GROUP` of that type.
template <class... Factories>
void RegisterFactories() {
    (PrerequisiteService::RegisterPrerequisiteGroupFactory(Factories::GROUP, New<Factories>()), ...);
}

} // namespace

CityStore::CityStore() {
    // All three dictionaries have to join `storeTrx`, because `OnGameStateUpdate` relies on it to
    // cover them together.
    storeTrx.AddAll(userLands, userExplorations, userConstructions);
    AddResponseHook("user_lands", {this, &CityStore::OnUserLandStatesUpdate});
    AddResponseHook("explorations", {this, &CityStore::OnExplorationTimerUpdate});
    AddResponseHook("constructions", {this, &CityStore::OnConstructionTimerUpdate});

    AddStoreObserver<HomeAttributeDriver>(*this);
    AddStoreObserver<HomePrerequisiteDriver>(*this);
    TimerTrackingController::RegisterTimerTrackerManager(New<ConstructionTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<ExplorationTimerTrackerManager>());
    SpeedupTokenConsumptionManager::RegisterSpeedupTokenController(
        TimerType::CONSTRUCTION, New<ConstructionSpeedupTokenConsumptionController>());
    RegisterFactories<LandStatePrerequisiteGroupFactory, InProgressBuildingLevelOnLandPrerequisiteGroupFactory,
                      ConstructionPrerequisiteGroupFactory>();
    AddStoreObserver<BuildingConstructionNotificationProducer>(*this);
    PelloryToastManager::TryRegisterProducer(New<CityToastProducer>());
}

void CityStore::OnGameStateUpdate(const GameState& gameState) {
    // The scope lasts until the method returns, so it has to be opened before the first merge.
    const TransactionScope transaction(storeTrx);
    OnUserLandStatesUpdate(gameState.userLands);
    OnExplorationTimerUpdate(gameState.explorations);
    OnConstructionTimerUpdate(gameState.constructions);
}

void CityStore::OnUserLandStatesUpdate(const Update<UserLandState>& update) {
    if (!update)
        return;
    for (const auto& [landId, land] : *update) {
        const Ref<UserLandState> storedLand = userLands.Get(landId);
        // Null has to be handled before `rowVersion` is read. A removal carries no version, so it
        // applies whatever version is stored.
        if (!land) {
            userLands.Remove(landId);
        } else if (!storedLand || land->rowVersion >= storedLand->rowVersion) {
            // An equal version replaces the stored land, too. If version 7 is stored, an incoming
            // 7 or 8 is accepted and a 6 is dropped, along with its achievement check.
            userLands.Put(landId, land);
            UnlockAchievementsIfTownhall(*land);
        }
    }
}

void CityStore::OnExplorationTimerUpdate(const Update<Exploration>& update) {
    MergeTimers(update, userExplorations);
}

void CityStore::OnConstructionTimerUpdate(const Update<Construction>& update) {
    MergeTimers(update, userConstructions);
}

} // namespace Pellory
