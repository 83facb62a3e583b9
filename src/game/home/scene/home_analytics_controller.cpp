/*
 * Compares the old and the new state of one land when the city store reports a change, and passes
 * on only a rise of the building level. `OnStart` registers the observer under `livingRoomId`, so
 * a different id must be set before then. Both states arrive as arguments, so the component
 * doesn't store the last level itself.
 */
#include "app/achievements/achievement_controller.h"
#include "app/metrics/shared_metrics_manager.h"
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "game/home/model/city_store.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// While the home is shown, reports each new level of the living room to the metrics and the achievements.
class HomeAnalyticsController final : public Component {
public:
    static constexpr const char* PARAMETER_LEVEL_UP_LAND_ID = "land_id";

    static void Describe(Fields<HomeAnalyticsController>& fields);

protected:
    void OnStart() override;

private:
    void OnLivingRoomUpdate(const Ref<UserLandState>& previous, const Ref<UserLandState>& livingRoom);

    int livingRoomId = 1;
};

} // namespace

void HomeAnalyticsController::OnStart() {
    CityStore::Instance().userLands.ObserveKey(livingRoomId, {this, &HomeAnalyticsController::OnLivingRoomUpdate});
}

void HomeAnalyticsController::OnLivingRoomUpdate(const Ref<UserLandState>& previous,
                                                 const Ref<UserLandState>& livingRoom) {
    // Without an earlier state there is no rise to measure, so a land that has just appeared isn't
    // reported.
    if (!previous || !livingRoom)
        return;
    // An unset level counts as 0, so a change from unset to 1 is reported. A jump from 2 to 4
    // gives one report, with level 4, and a drop from 3 to 2 gives none.
    const int previousLevel = previous->buildingLevel.value_or(0);
    const int level = livingRoom->buildingLevel.value_or(0);
    if (level <= previousLevel)
        return;
    SharedMetricsManager::LogLevelUp(level, {{PARAMETER_LEVEL_UP_LAND_ID, livingRoom->landId}});
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock("living_room_level", level);
}

void HomeAnalyticsController::Describe(Fields<HomeAnalyticsController>& fields) {
    fields.Add("livingRoomId", &HomeAnalyticsController::livingRoomId);
}

const Registration homeAnalyticsController([](TypeRegistry& types) { types.Add<HomeAnalyticsController>(); });

} // namespace Pellory
