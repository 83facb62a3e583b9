#pragma once

#include "game/common/records/reward_reveal_type.h"
#include "runtime/callback.h"
#include "runtime/ref.h"

namespace Engine {
class SceneNode;
}

namespace Pellory {

struct RewardCollectingPacket;
struct StoryQuestInstance;

/// Hands the player what a stage gives.
class StoryQuestStageRewards {
public:
    /// Completes the run's current stage, and reveals its rewards from `burstOrigin`, which may be null. `next` runs
    /// when that is over; a refusal is shown to the player instead.
    static void Collect(const StoryQuestInstance& questInstance, const Handle<SceneNode>& burstOrigin,
                        Completion<> next);
    /// `next` runs at once when there is nothing to show, or no way of showing it.
    static void Reveal(const Ref<RewardCollectingPacket>& answer, RewardRevealType revealType,
                       const Handle<SceneNode>& burstOrigin, Completion<> next);
};

} // namespace Pellory
