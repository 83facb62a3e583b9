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
    /// Runs once the reward has been given. What it returns follows when the player has seen it.
    using OnCollected = std::function<Completion<>(RewardRevealType)>;

    static RewardRevealType GetRewardRevealType(int day, int trackId);

    /// Collects the next day's reward and reveals it from `burstOrigin`, which may be null. Does nothing while another
    /// call is under way.
    static void Collect(const Handle<SceneNode>& burstOrigin = nullptr, const OnCollected& onCollected = {});

    /// A source for observers: the moment from which the next day can be collected. While somebody observes it, a
    /// status that has lapsed is replaced.
    static Callback<> NextDay(const ObserverCallback<>& callback);
};

} // namespace Pellory
