/*
 * Chooses how the reward of a check-in day is revealed.
 */
#pragma once

#include "game/common/records/reward_reveal_type.h"
#include "game/events/records/check_in.h"

namespace Pellory {

class UICheckInService {
public:
    static RewardRevealType GetRewardRevealType(int day, int trackId) {
        const Ref<CheckInReward> reward = CheckInRewardTrackUtils::GetCheckInRewards(trackId).Get(day);
        // A day without a reward is treated like one without a milestone.
        return reward && reward->milestone ? RewardRevealType::CHEST_OPENING : RewardRevealType::REWARD_BURSTING;
    }
};

} // namespace Pellory
