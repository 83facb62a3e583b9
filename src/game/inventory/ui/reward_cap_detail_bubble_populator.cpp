/*
 * Works out whether the amount of a reward exceeds its protected cap, and describes the result in
 * the bubble. `RuntimeSetup` must run first, because `PopulateReward` reads the fields that it
 * fills. The reward type's detail factory supplies the name, whether the reward is lootable, and
 * the cap.
 */
#include "game/inventory/ui/reward_cap_detail_bubble_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/reward_service.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

const LocalizedString UNKNOWN_REWARD("Unknown Reward");

} // namespace

ListRef RewardCapDetailBubblePopulator::BuildArgs(Vector3 worldPosition, RewardType rewardType, int rewardId,
                                                  int64_t amount, const DictionaryRef& protectedCapContext,
                                                  const AttributeSourceFilter& sourceFilterFn) {
    // `RuntimeSetup` reads the arguments in this order, so both lists must change together.
    return {worldPosition, rewardType, rewardId, amount, protectedCapContext, Value::Box(sourceFilterFn)};
}

void RewardCapDetailBubblePopulator::Describe(Fields<RewardCapDetailBubblePopulator>& fields) {
    fields.Inherit<BubblePopoverWidgetPopulator>()
        .Add("protectedDescriptionFormat", &RewardCapDetailBubblePopulator::protectedDescriptionFormat)
        .Add("overcapDescriptionFormat", &RewardCapDetailBubblePopulator::overcapDescriptionFormat);
}

void RewardCapDetailBubblePopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, targetWorldPosition, rewardType, rewardId, amount, Optional(protectedCapContext),
                  Optional(attributeSourceFilter));
}

void RewardCapDetailBubblePopulator::PopulateReward() {
    // A type without a factory yields null here, and each later use of the factory tests for that.
    // Such a reward gets the fallback name and counts as not lootable.
    const IRewardDetailFactory* factory =
        RewardService::HasDetailFactory(rewardType) ? &RewardService::GetRewardTypeDetailFactory(rewardType) : nullptr;
    const std::optional<Reward::Detail> detail = factory ? factory->GetDetail(rewardId) : std::nullopt;
    const std::string name = detail ? detail->name : UNKNOWN_REWARD.ToString();
    const bool isLootable = factory && factory->IsLootable(rewardId);
    // The cap of 0 for a reward that isn't lootable is never compared with the amount, because
    // `isOvercap` requires `isLootable`.
    const float protectedCap =
        isLootable ? factory->GetProtectedCap(rewardId, protectedCapContext, attributeSourceFilter) : 0;
    // An amount equal to the cap is still fully protected.
    const bool isOvercap = isLootable && protectedCap < static_cast<float>(amount);

    widgetData["is_lootable"] = isLootable;
    if (isLootable)
        widgetData["reward_protected_cap_number"] = protectedCap;
    widgetData["is_reward_overcap"] = isOvercap;
    widgetData["reward_amount_number"] = amount;
    // With a cap of 1000, an amount of 1500 leaves 500 unprotected, and the default format gives
    // "500 Wood in danger!" for a reward named "Wood". Rewards that aren't lootable get the text
    // for protected ones.
    widgetData["description_text"] =
        isOvercap ? Format(overcapDescriptionFormat, name,
                           LocalizationUtility::FormatDecimal(amount - SaturatingCast<int64_t>(protectedCap)))
                  : Format(protectedDescriptionFormat, name);
    SetDirty();
}

const Registration rewardCapDetailBubblePopulator([](TypeRegistry& types) {
    types.Add<RewardCapDetailBubblePopulator>();
});

} // namespace Pellory
