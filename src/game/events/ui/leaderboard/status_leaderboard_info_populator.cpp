#include "game/events/ui/leaderboard/status_leaderboard_info_populator.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/rewards/reward_service.h"
#include "game/inventory/records/resource.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

void StatusLeaderboardInfoPopulator::Describe(Fields<StatusLeaderboardInfoPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("totalPointsFormat", &StatusLeaderboardInfoPopulator::totalPointsFormat)
        .Add("statusBreakdownFormat", &StatusLeaderboardInfoPopulator::statusBreakdownFormat);
}

void StatusLeaderboardInfoPopulator::StartRuntimePopulating() {
    const int64_t followers = RewardService::GetRewardTypeDetailFactory(RewardType::RESOURCE)
                                  .GetOwnedAmount(static_cast<int>(ResourceType::RES4), 0);
    const auto influence = SaturatingCast<int64_t>(AttributeService::Query(PelloryAttributeGroups::STATUS));
    const auto number = [](int64_t amount) { return LocalizationUtility::FormatDecimal(amount); };
    widgetData["total_points_text"] = Format(totalPointsFormat, number(followers + influence));
    widgetData["points_breakdown_text"] = Format(statusBreakdownFormat, number(followers), number(influence));
    SetDirty();
}

} // namespace Pellory
