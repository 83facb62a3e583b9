/*
 * Chooses how the reward for a day is revealed, from the reward's milestone flag.
 */
#pragma once

#include "game/events/model/check_in.h"
#include "game/services/model/reward_reveal_type.h"

namespace Pellory {

class UICheckInService {
public:
    static RewardRevealType GetRewardRevealType(int day, int trackId) {
        const Ref<CheckInReward> reward = CheckInRewardTrackUtils::GetCheckInRewards(trackId).Get(day);
        // A day without a reward counts as an ordinary one and gives `REWARD_BURSTING`.
        return reward && reward->milestone ? RewardRevealType::CHEST_OPENING : RewardRevealType::REWARD_BURSTING;
    }
};

} // namespace Pellory
