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

/// Collects and reveals the rewards of a quest's stages.
class StoryQuestStageRewards {
public:
    /// Completes the current stage of the quest instance, reveals its rewards, and then calls `next`. If the server
    /// refuses, the player sees a message, and `next` doesn't run.
    static void Collect(const StoryQuestInstance& questInstance, const Handle<SceneNode>& burstOrigin,
                        Completion<> next);
    /// Reveals the rewards in the server's answer, and then calls `next`. If there are none, or they can't be shown,
    /// `next` runs at once.
    static void Reveal(const Ref<RewardCollectingPacket>& answer, RewardRevealType revealType,
                       const Handle<SceneNode>& burstOrigin, Completion<> next);
};

} // namespace Pellory
