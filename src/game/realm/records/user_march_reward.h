/*
 * Declares the record for one reward on a march, with its user and amount, and a helper that turns
 * it into a `Reward`.
 */
#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

struct Reward;

/// Loot that one of the player's marches carries.
struct UserMarchReward : Object {
    int gameId = 0;
    int userId = 0;
    int64_t marchId = 0;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t amount = 0;

    static void Describe(Fields<UserMarchReward>& fields);
};

class UserMarchRewardExtension {
public:
    static Ref<Reward> ToReward(const UserMarchReward& loot);
};

} // namespace Pellory
