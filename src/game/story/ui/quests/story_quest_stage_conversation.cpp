#include "game/story/ui/quests/story_quest_stage_conversation.h"

#include "engine/frame/routine.h"
#include "engine/scene/component.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "game/story/ui/quests/story_quest_stage_rewards.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

/// The question of a choice stage, as a message of a conversation. The stage's style defines the characters.
class StoryQuestChoiceStageConversationStageAdapter final : public StyledConversationStageAdapter {
public:
    explicit StoryQuestChoiceStageConversationStageAdapter(const Ref<StoryQuestChoiceStage>& stage)
        : StyledConversationStageAdapter(stage->style), choiceStage(stage) {}

    std::vector<Character> GetCharacters() const override {
        std::vector<Character> characters;
        for (const Value& giver : style.Get(Keys::STYLE_KEY_QUEST_GIVERS).AsOrDefault<ListRef>()) {
            const auto text = [&](std::string_view key) { return giver.Get(key).AsOrDefault<std::string>(); };
            characters.push_back({text(Keys::STYLE_CHARACTER_KEY_3D_ADDRESS), text(Keys::STYLE_CHARACTER_KEY_NAME_TEXT),
                                  text(Keys::STYLE_KEY_MOOD_DATA),
                                  ConvertToPosition(text(Keys::STYLE_CHARACTER_KEY_POSITION))});
        }
        return characters;
    }
    std::string GetBubbleMessage() const override { return choiceStage->description; }

private:
    Ref<StoryQuestChoiceStage> choiceStage;
};

} // namespace

StoryQuestStageConversationAdapter::StoryQuestStageConversationAdapter(
    const Ref<StoryQuestStage>& stage, const Ref<StoryQuestStageInstance>& stageInstance)
    : storyQuestStage(stage), storyQuestStageInstance(stageInstance) {
    if (const auto dialogue = stage.As<StoryQuestDialogueStage>()) {
        for (const Ref<StoryQuestStageConversationStage>& line : dialogue->conversationStages)
            conversationStageAdapters.push_back(New<ConversationStageAdapter>(line));
    } else if (const auto choice = stage.As<StoryQuestChoiceStage>()) {
        conversationStageAdapters.push_back(New<StoryQuestChoiceStageConversationStageAdapter>(choice));
    } else {
        throw ArgumentError(Format("Story quest stage type {0} is not a conversation", stage->stageType));
    }
    observations.ObserveKey(StoryQuestStore::Instance().storyQuestStageInstances, stageInstance->instanceId,
                            {this, &StoryQuestStageConversationAdapter::OnStoryQuestStageInstanceUpdate});
}

void StoryQuestStageConversationAdapter::OnStoryQuestStageInstanceUpdate(const Ref<StoryQuestStageInstance>&,
                                                                         const Ref<StoryQuestStageInstance>& current) {
    if (current)
        storyQuestStageInstance = current;
    // Removes the conversation if its stage has failed or was deleted, because the stage can't be completed any more.
    // When the player completes the stage, `PostComplete` removes the conversation.
    if (!current || StoryQuestStageInstanceExtension::IsFailed(*current))
        RemoveFromStore();
}

void StoryQuestStageConversationAdapter::PopulateWidgetData(const DictionaryRef& widgetData) {
    if (const auto choiceStage = storyQuestStage.As<StoryQuestChoiceStage>())
        StoryQuestWidgetDataPopulator::PopulateChoices(widgetData,
                                                       StoryQuestChoiceStageExtension::GetSortedChoices(*choiceStage));
}

bool StoryQuestStageConversationAdapter::CanAutoEndConversation() const {
    const auto choiceStage = storyQuestStage.As<StoryQuestChoiceStage>();
    return !choiceStage || choiceStage->choices.empty();
}

// Ending the stage

void StoryQuestStageConversationAdapter::PreComplete(const Handle<Component>&, const ListRef& args,
                                                     Completion<> complete, Completion<> cancel) {
    const auto choiceStage = storyQuestStage.As<StoryQuestChoiceStage>();
    if (!choiceStage || storyQuestStageInstance->choiceIdChosen)
        return CompleteStoryQuestStage(complete, cancel);
    const auto choiceId = args.Get(0).TryAs<int>();
    // If the stage has an empty list of choices, there are no buttons, so the conversation ends without an id. Removing
    // a conversation from the store ends it, so `complete` and `cancel` aren't called then.
    if (!choiceId) {
        RemoveFromStore();
        return;
    }
    const Ref<StoryQuestStageChoice> choice = StoryQuestChoiceStageExtension::GetChoice(*choiceStage, *choiceId);
    if (choice && choice->prerequisites && !choice->prerequisites->AreMet())
        RemoveAndExplainLockedChoice(*choice);
    else if (choice && !ICloneableRewardExtensions::CanAfford(choice->costs))
        RemoveAndOfferMissingCosts(choice->costs);
    else if (choiceStage->preCompleteHandler) // Handles the choice in place of `Choose`.
        choiceStage->preCompleteHandler(*choiceId, complete, cancel);
    else
        Choose(*choiceId, complete, cancel);
}

void StoryQuestStageConversationAdapter::RemoveAndExplainLockedChoice(const StoryQuestStageChoice& choice) {
    // Removes the conversation before explaining why the choice is locked. There may be no other choice, and the player
    // can't meet the prerequisites while the conversation is open.
    RemoveFromStore();
    UIPrerequisiteService::DisplayViewIfUnmet(choice.prerequisites, choice.description);
}

void StoryQuestStageConversationAdapter::RemoveAndOfferMissingCosts(const std::vector<Ref<Reward>>& costs) {
    // The player can't pay for this choice, so a view opens that offers or explains the missing cost. Remove the
    // conversation before, because it would cover that view. If the player buys a product there, play the conversation
    // again. For this, `onBuy` keeps this object in memory.
    const auto playAgain = [this] {
        RunningRoutine::Start(&ConversationStore::Instance(), PlayAgainAfterReveal(this));
    };
    RemoveFromStore();
    UIInventoryService::DisplayViewIfCostsUnmet(costs, /*onUnavailable=*/{}, /*onBuy=*/{this, playAgain});
}

Routine StoryQuestStageConversationAdapter::PlayAgainAfterReveal(Ref<StoryQuestStageConversationAdapter> self) {
    // The player has just bought a product, because they couldn't pay for the choice. Waits until its contents have
    // been revealed, because the conversation could cover them. The reveal only begins after this routine has started,
    // so this first waits for the next frame.
    co_await NextFrame();
    co_await Until([] { return !RewardService::rewardRevealOngoing.Val(); });
    if (!StoryQuestStageInstanceExtension::IsEnded(*self->storyQuestStageInstance))
        ConversationStore::Instance().InjectStoryQuestConversation(self->storyQuestStage,
                                                                   self->storyQuestStageInstance);
}

StoryQuestAPI::Collected StoryQuestStageConversationAdapter::KeepRewardsForRevealThen(const Completion<>& complete) {
    return {this, [this, complete](const Ref<RewardCollectingPacket>& answer) {
                completionAnswer = answer;
                complete();
            }};
}

void StoryQuestStageConversationAdapter::Choose(int choiceId, const Completion<>& complete,
                                                const Completion<>& cancel) {
    const auto onRefused = [cancel](const Value& data, const std::string& message) {
        RemoteClientUtility::LogFailure(data, message);
        cancel();
    };
    StoryQuestAPI::ChooseChoice(storyQuestStageInstance->questInstanceId, choiceId, /*completeStage=*/true,
                                KeepRewardsForRevealThen(complete), onRefused, /*retry=*/true);
}

void StoryQuestStageConversationAdapter::CompleteStoryQuestStage(const Completion<>& complete,
                                                                 const Completion<>& cancel) {
    const Ref<StoryQuestInstance> quest = StoryQuestStageInstanceExtension::GetQuestInstance(*storyQuestStageInstance);
    // If the quest has already reached another stage, there is nothing to complete.
    if (!quest || quest->stageInstanceId != storyQuestStageInstance->instanceId)
        return complete();
    const auto onRefused = [this, cancel](const Value& data, const std::string& message) {
        RemoteClientUtility::LogFailure(data, message);
        cancel();
        // The conversation must not stay open, because a dialogue has no buttons with which the player could try again.
        RemoveFromStore();
    };
    StoryQuestAPI::CompleteStoryQuestStage(quest->instanceId, KeepRewardsForRevealThen(complete), {this, onRefused},
                                           /*retry=*/true);
}

// Showing the rewards and the next stage

void StoryQuestStageConversationAdapter::PostComplete(const Handle<Component>& caller) {
    if (!completionAnswer || completionAnswer->collectedRewards.empty()) {
        // If the conversation has already been removed from the store, for example because the server refused to
        // complete the stage, no other stage is shown.
        const bool wasInStore = RemoveFromStore();
        if (wasInStore)
            PresentNextStage();
        return;
    }
    const RewardRevealType revealType = StoryQuestStageExtension::GetRewardRevealType(storyQuestStage);
    const Handle<SceneNode> origin = &caller->Node();
    if (revealType == RewardRevealType::REWARD_BURSTING) {
        RemoveFromStore();
        StoryQuestStageRewards::Reveal(completionAnswer, revealType, origin, /*next=*/{});
        return PresentNextStage();
    }
    // This reveal of the rewards fills the screen, and the next conversation would cover it. So pause the conversations
    // until the reveal is over.
    const auto overlay = caller->GetComponentInParent<ConversationOverlayController>();
    if (overlay)
        overlay->PauseConversation();
    RemoveFromStore();
    const auto continueAfterReveal = [this, overlay] {
        PresentNextStage();
        if (overlay)
            overlay->ResumeConversation();
    };
    StoryQuestStageRewards::Reveal(completionAnswer, revealType, origin, {this, continueAfterReveal});
}

bool StoryQuestStageConversationAdapter::RemoveFromStore() {
    return ConversationStore::Instance().RemoveStoryQuestConversation(this);
}

void StoryQuestStageConversationAdapter::PresentNextStage() const {
    UIStoryQuestService::PresentQuestExcludingGrowthUiView(
        StoryQuestStageExtension::GetStoryQuest(*storyQuestStage),
        StoryQuestStageInstanceExtension::GetQuestInstance(*storyQuestStageInstance));
}

} // namespace Pellory
