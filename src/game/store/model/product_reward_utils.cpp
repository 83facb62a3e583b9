/*
 * Answers questions about rewards and costs by passing them to the reward services, after checking
 * where needed that their type is supported.
 */
#include "game/store/model/product_reward_utils.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"

namespace Pellory {

bool ProductRewardUtils::IsTypeSupported(const ICloneableRewardInfo& reward) {
    return RewardService::HasDetailFactory(reward.GetRewardType());
}

int64_t ProductRewardUtils::GetOwnedAmount(const ICloneableRewardInfo& reward) {
    // The type check comes first, so the lookup isn't reached for a type without a detail factory.
    return IsTypeSupported(reward) ? ICloneableRewardInfoExtensions::GetOwnedAmount(reward) : 0;
}

std::string ProductRewardUtils::FormatCount(int64_t count) {
    return LocalizationUtility::FormatItemCount(count, /*positiveZero=*/true);
}

std::string ProductRewardUtils::IconOf(const ICloneableRewardInfo& reward) {
    return ICloneableRewardInfoExtensions::GetDetail(reward).value_or(Reward::Detail()).assetName;
}

bool ProductRewardUtils::IsSameThing(const ICloneableRewardInfo& a, const ICloneableRewardInfo& b) {
    return a.GetRewardType() == b.GetRewardType() && a.RewardId() == b.RewardId();
}

bool ProductRewardUtils::CoversMissingAmount(const Reward& wanted, int64_t offered) {
    // With 5 wanted and 3 owned, an offer of 2 is enough. If the player owns 5 or more, even an
    // offer of 0 passes.
    return offered >= wanted.amount - GetOwnedAmount(wanted);
}

} // namespace Pellory
