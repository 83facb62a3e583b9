/*
 * Binds the fields of a march's loot to their serialized keys and converts the loot into a general
 * `Reward`.
 */
#include "game/realm/records/user_march_reward.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"

namespace Pellory {

void UserMarchReward::Describe(Fields<UserMarchReward>& fields) {
    fields.Add("game_id", &UserMarchReward::gameId)
        .Add("user_id", &UserMarchReward::userId)
        .Add("march_id", &UserMarchReward::marchId)
        .Add("reward_type", &UserMarchReward::rewardType)
        .Add("reward_id", &UserMarchReward::rewardId)
        .Add("amount", &UserMarchReward::amount);
}

// The ids of the game, the user and the march are dropped, so a caller that needs them must keep
// `loot`.
Ref<Reward> UserMarchRewardExtension::ToReward(const UserMarchReward& loot) {
    return New<Reward>(loot.rewardType, loot.rewardId, loot.amount);
}

} // namespace Pellory
