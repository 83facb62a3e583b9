#pragma once

#include "game/common/records/reward_reveal_type.h"
#include "game/events/records/check_in.h"
#include "observation/observable.h"

namespace Engine {
class SceneNode;
}

namespace Pellory {

class UICheckInService {
public:
    /// Runs when the server has granted the reward, before it is revealed. The returned function runs when the player
    /// has seen the reward.
    using OnCollected = std::function<Completion<>(RewardRevealType)>;

    static RewardRevealType GetRewardRevealType(int day, int trackId);

    /// Collects the next daily reward, and reveals it from `burstOrigin`, which may be null. Does nothing while an
    /// earlier call to collect a reward is running.
    static void Collect(const Handle<SceneNode>& burstOrigin = nullptr, const OnCollected& onCollected = {});

    /// Calls `callback` whenever the next daily reward becomes available, until the returned function is called.
    /// Meanwhile, this also requests a new status from the server if the current one is outdated.
    static Callback<> ObserveNextDay(const ObserverCallback<>& callback);
};

} // namespace Pellory
