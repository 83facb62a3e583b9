/*
 * Completes a quest's current stage on the server and hands the rewards in the answer to the
 * reveal, which also accepts an answer that the caller has obtained itself, and `next` continues
 * the flow afterwards.
 */
#include "game/story/ui/quests/story_quest_stage_rewards.h"

#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/rewards/reward_service.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "runtime/console.h"

namespace Pellory {

void StoryQuestStageRewards::Collect(const StoryQuestInstance& questInstance, const Handle<SceneNode>& burstOrigin,
                                     Completion<> next) {
    // Looks up the reveal type before the request, because the quest may have moved on to another
    // stage when the answer arrives.
    const Ref<StoryQuestStageInstance> stageInstance = StoryQuestInstanceExtension::GetStageInstance(questInstance);
    const RewardRevealType revealType = StoryQuestStageExtension::GetRewardRevealType(
        stageInstance ? StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance) : nullptr);
    // Captures copies, because the answer can arrive after `Collect` has returned and its
    // reference parameters are gone.
    const auto onCollected = [=](const Ref<RewardCollectingPacket>& answer) {
        Reveal(answer, revealType, burstOrigin, next);
    };
    StoryQuestAPI::CompleteStoryQuestStage(questInstance.instanceId, onCollected, GetPlayerFacingFailureCallback(),
                                           /*retry=*/true);
}

void StoryQuestStageRewards::Reveal(const Ref<RewardCollectingPacket>& answer, RewardRevealType revealType,
                                    const Handle<SceneNode>& burstOrigin, Completion<> next) {
    // Stays false if the reveal throws, so that an error doesn't keep `next` from running.
    bool isRevealing = false;
    // If the rewards can't be shown, the error is only logged, because the player has received them anyway.
    RunAndLogErrors(/*context=*/nullptr, [&] {
        isRevealing = answer && !answer->collectedRewards.empty() &&
                      RewardService::RevealRewards(answer->collectedRewards, revealType,
                                                   New<BurstRewardRevealContext>(burstOrigin), next);
    });
    // Otherwise `RevealRewards` has received `next` and calls it after the reveal, so calling it
    // here too would continue twice.
    if (!isRevealing)
        next();
}

} // namespace Pellory
