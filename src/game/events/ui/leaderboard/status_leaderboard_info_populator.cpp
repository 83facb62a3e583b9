/*
 * Fills a view with two texts about the player's status: the total and the two amounts it consists
 * of. Both are computed from the same two values in one go, so the parts add up to the total
 * shown.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/inventory/records/resource.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Explains how the player's score on the status leaderboard is calculated.
class StatusLeaderboardInfoPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<StatusLeaderboardInfoPopulator>& fields);

protected:
    void StartRuntimePopulating() override;

private:
    // `{0}` is the sum of both parts.
    LocalizedString totalPointsFormat = "You have {0} House Points";
    // The order matters for translations: `{0}` is the resource and `{1}` the amount from
    // attributes.
    LocalizedString statusBreakdownFormat = "You have {0} Followers and {1} Influence";
};

} // namespace

void StatusLeaderboardInfoPopulator::Describe(Fields<StatusLeaderboardInfoPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("totalPointsFormat", &StatusLeaderboardInfoPopulator::totalPointsFormat)
        .Add("statusBreakdownFormat", &StatusLeaderboardInfoPopulator::statusBreakdownFormat);
}

// Reads the amounts anew on each call; no method here watches them for later changes.
void StatusLeaderboardInfoPopulator::StartRuntimePopulating() {
    // The status is the sum of a resource, here called followers, and the attribute group `STATUS`.
    const int64_t followers = RewardService::GetRewardTypeDetailFactory(RewardType::RESOURCE)
                                  .GetOwnedAmount(static_cast<int>(ResourceType::RES4), /*offsetAmount=*/0);
    // A query result beyond the range of `int64_t` is clamped to its limit instead of wrapping
    // around.
    const auto statusFromAttributes = SaturatingCast<int64_t>(AttributeService::Query(PelloryAttributeGroups::STATUS));
    const auto formatNumber = [](int64_t amount) { return LocalizationUtility::FormatDecimal(amount); };
    // The numbers are added before formatting: 1200 followers and 300 from attributes give a total
    // of 1500.
    widgetData["total_points_text"] = Format(totalPointsFormat, formatNumber(followers + statusFromAttributes));
    widgetData["points_breakdown_text"] =
        Format(statusBreakdownFormat, formatNumber(followers), formatNumber(statusFromAttributes));
    // Comes last, when both texts are in `widgetData`.
    SetDirty();
}

const Registration statusLeaderboardInfoPopulator([](TypeRegistry& types) {
    types.Add<StatusLeaderboardInfoPopulator>();
});

} // namespace Pellory
