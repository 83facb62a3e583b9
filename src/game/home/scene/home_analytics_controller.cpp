#include "game/home/scene/home_analytics_controller.h"

#include "app/achievements/achievement_controller.h"
#include "app/metrics/shared_metrics_manager.h"
#include "game/home/model/city_store.h"
#include "runtime/fields.h"

namespace Pellory {

void HomeAnalyticsController::OnStart() {
    CityStore::Instance().userLands.ObserveKey(livingRoomId, {this, &HomeAnalyticsController::OnUserLandUpdate});
}

void HomeAnalyticsController::OnUserLandUpdate(const Ref<UserLandState>& previous, const Ref<UserLandState>& land) {
    if (!previous || !land)
        return;
    const int level = land->buildingLevel.value_or(0);
    if (level < 1 || level <= previous->buildingLevel)
        return;
    SharedMetricsManager::LogLevelUp(level, {{PARAMETER_LEVEL_UP_LAND_ID, land->landId}});
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock("living_room_level", level);
}

void HomeAnalyticsController::Describe(Fields<HomeAnalyticsController>& fields) {
    fields.Add("livingRoomId", &HomeAnalyticsController::livingRoomId);
}

} // namespace Pellory
