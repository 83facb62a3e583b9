#pragma once

#include "game/common/records/reward_reveal_type.h"
#include "game/story/model/conversations/conversation_adapter.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"
#include "observation/observation_set.h"

namespace Engine {
class Routine;
}

namespace Pellory {

/// Plays a dialogue stage or a choice stage of a quest as a conversation. At the end, it completes the stage and
/// presents the next one.
class StoryQuestStageConversationAdapter final : public AbstractConversationInstanceAdapter {
public:
    static constexpr const char* STYLE_KEY_SORT_RANK = "conversation_sort_rank";

    /// Throws an `ArgumentError` if the stage is neither a dialogue nor a choice.
    StoryQuestStageConversationAdapter(const Ref<StoryQuestStage>& stage,
                                       const Ref<StoryQuestStageInstance>& stageInstance);

    int GetSortRank() const override { return storyQuestStage->style.Get(STYLE_KEY_SORT_RANK).AsOr(0); }
    std::string GetConversationName() const override { return storyQuestStage->title; }
    const Stages& GetStageAdapters() override { return conversationStageAdapters; }
    void PopulateWidgetData(const DictionaryRef& widgetData) override;
    /// Whether a tap after the last message ends the conversation. In a stage with choices it doesn't, because the
    /// player has to choose.
    bool CanAutoEndConversation() const override;
    void PreComplete(const Handle<Component>& caller, const ListRef& args, Completion<> complete,
                     Completion<> cancel) override;
    void PostComplete(const Handle<Component>& caller) override;

    /// Returns the stage instance, which is updated when the store changes.
    const Ref<StoryQuestStageInstance>& StageInstance() const { return storyQuestStageInstance; }

private:
    void OnStoryQuestStageInstanceUpdate(const Ref<StoryQuestStageInstance>& previous,
                                         const Ref<StoryQuestStageInstance>& current);
    StoryQuestAPI::Collected KeepRewardsForRevealThen(const Completion<>& complete);
    void Choose(int choiceId, const Completion<>& complete, const Completion<>& cancel);
    void CompleteStoryQuestStage(const Completion<>& complete, const Completion<>& cancel);
    /// Removes the conversation from the store. Returns false if it wasn't there.
    bool RemoveFromStore();
    void RemoveAndExplainLockedChoice(const StoryQuestStageChoice& choice);
    void RemoveAndOfferMissingCosts(const std::vector<Ref<Reward>>& costs);
    static Routine PlayAgainAfterReveal(Ref<StoryQuestStageConversationAdapter> self);
    void PresentNextStage() const;

    Ref<StoryQuestStage> storyQuestStage;
    Ref<StoryQuestStageInstance> storyQuestStageInstance;
    Stages conversationStageAdapters;
    /// The server's answer to the completion of the stage, with the rewards. Null until it has arrived.
    Ref<RewardCollectingPacket> completionAnswer;
    ObservationSet observations;
};

} // namespace Pellory
