/*
 * Turns a described reward into an exact reward or a text for the player, and defines the order in
 * which descriptions are listed. `Count` reduces the range to one number, on which both `ToReward`
 * and `CountText` build.
 */
#include "game/common/records/reward_description.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {

Ref<ICloneableRewardInfo> RewardDescription::Clone() const {
    return New<RewardDescription>(*this);
}

Ref<Reward> RewardDescription::ToReward() const {
    return New<Reward>(rewardType, rewardAssetId, RewardDescriptionExtension::Count(*this));
}

void RewardDescription::Describe(Fields<RewardDescription>& fields) {
    fields.Add("reward_type", &RewardDescription::rewardType)
        .Add("reward_asset_id", &RewardDescription::rewardAssetId)
        .Add("major_text", &RewardDescription::majorText)
        .Add("minor_text", &RewardDescription::minorText)
        .Add("min_count", &RewardDescription::minCount)
        .Add("max_count", &RewardDescription::maxCount)
        .Add("sort_order", &RewardDescription::sortOrder)
        .Add("is_special", &RewardDescription::isSpecial)
        .Add("properties", &RewardDescription::properties);
}

int64_t RewardDescriptionExtension::Count(const RewardDescription& description) {
    // Prefers the maximum, then the minimum, then 0. A range of 5 to 10 gives 10, and a minimum of
    // 5 alone gives 5.
    return description.maxCount.value_or(description.minCount.value_or(0));
}

std::string RewardDescriptionExtension::CountText(const RewardDescription& description) {
    if (!description.minCount && !description.maxCount)
        return {};
    const int64_t most = Count(description); // This is the maximum, if there is one.
    // With only one end given, both numbers become equal, so the text below is a single amount and
    // not a range.
    const int64_t least = description.minCount.value_or(most);
    constexpr auto shortenFrom = NameOfNumber::k_KILO;
    // Truncates the maximum instead of rounding it up, because the player can't get more.
    const std::string mostText = LocalizationUtility::FormatDecimal(most, shortenFrom, /*truncated=*/true);
    if (least == most)
        return mostText;
    return Format(LocalizedString("{0}-{1}"), LocalizationUtility::FormatDecimal(least, shortenFrom), mostText);
}

int RewardDescriptionComparer::operator()(const Ref<RewardDescription>& first,
                                          const Ref<RewardDescription>& second) const {
    // Rewards with a sort order come first.
    if (first->sortOrder.has_value() != second->sortOrder.has_value())
        return first->sortOrder ? -1 : 1;
    // Here either both have a sort order or neither has. Two empty optionals are equal, so the
    // dereference is reached only when both hold a value.
    if (first->sortOrder != second->sortOrder)
        return Compare(*first->sortOrder, *second->sortOrder);
    // Decides between equal sort orders, and between descriptions that have none. Only this step
    // takes `reverseSortKeys` into account.
    return RewardModelUtility::CompareSortKey(ICloneableRewardInfoExtensions::GetSortKey(*first),
                                              ICloneableRewardInfoExtensions::GetSortKey(*second), reverseSortKeys);
}

} // namespace Pellory
