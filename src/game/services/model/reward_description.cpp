/*
 * Describes a reward whose amount may be a range with optional bounds, maps its fields to data
 * keys, and converts it to a concrete Reward.
 */
#include "game/services/model/reward_description.h"

#include "game/services/model/reward.h"
#include "runtime/fields.h"

namespace Pellory {

Ref<ICloneableRewardInfo> RewardDescription::Clone() const {
    return New<RewardDescription>(*this);
}

// A range is reduced to one number by Count, so the upper bound becomes the amount of the reward.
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

// The maximum wins, then the minimum, then 0: bounds of 5 and 10 give 10, a lone minimum of 5
// gives 5.
int64_t RewardDescriptionExtension::Count(const RewardDescription& description) {
    return description.maxCount.value_or(description.minCount.value_or(0));
}

} // namespace Pellory
