/*
 * Keeps one list of adapters for each source of conversations and merges them into
 * `conversationsByPriority`. Server data arrives through the response hooks or
 * `OnGameStateUpdate`, while conversations made by the client come in through the `Inject`
 * functions. Both paths end in `RecalculateConversationsByPriority`, which has to run after every
 * change to a source list, because the merged list is a copy. Adapters leave through `Remove` or
 * when a new server list replaces the old one.
 */
#include "game/story/model/conversations/conversation_store.h"

#include "game/core/records/game_state.h"
#include "game/story/model/conversations/mini_game_conversation.h"
#include "game/story/model/conversations/review_conversation.h"
#include "game/story/model/tutorial/tutorial_conversation_adapter.h"
#include "game/story/ui/quests/story_quest_stage_conversation.h"
#include "game/story/ui/tutorial/tutorial_controller.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Replaces the content of `list` with the conversations that the server offers now. Keeps the adapters of those that
/// have already begun. All others get new adapters, which play them from the start.
template <class InstanceAdapter, class Instance>
void ReplaceContents(ConversationStore::Adapters& list, const std::vector<Ref<Instance>>& instances) {
    // The new content is collected separately, because `list` is still searched for running
    // adapters until the loop ends.
    std::vector<ConversationStore::Adapter> adapters;
    for (const Ref<Instance>& instance : instances) {
        if (!instance || !instance->conversation)
            continue;
        // A running adapter holds the progress flags `hasBegun` and `wasPlayed`. If a new one took
        // its place, a conversation that is still in the server's list could be played a second
        // time.
        const auto runningAdapter = std::ranges::find_if(list, [&](const ConversationStore::Adapter& listedAdapter) {
            const Ref<InstanceAdapter> adapter = listedAdapter.Cast<InstanceAdapter>();
            // `Equals` ignores the ids of the instances. An instance with the same id but another conversation gets a
            // new adapter.
            return adapter->HasBegun() && adapter->conversationInstance->id == instance->id &&
                   adapter->conversationInstance->Equals(*instance);
        });
        // For example, if instance 5 has begun and instance 6 is waiting, a delivery of 5, 6 and 7
        // keeps the adapter of 5 and creates new ones for 6 and 7.
        adapters.push_back(runningAdapter != list.end() ? *runningAdapter : New<InstanceAdapter>(instance));
    }
    list.Clear();
    list.AddRange(std::move(adapters));
}

} // namespace

ConversationStore::ConversationStore() {
    // Joins the lists under one transaction, which `OnGameStateUpdate` opens.
    storeTrx.AddAll(userConversations, tutorialConversations, reviewConversations, miniGameConversations,
                    transientConversations, raidConversations, storyQuestConversations, conversationsByPriority);
    AddResponseHook("conversations", {this, &ConversationStore::OnConversationUpdate});
    AddResponseHook("transient_conversations", {this, &ConversationStore::OnTransientConversationUpdate});
    AddResponseHook("raid_conversations", {this, &ConversationStore::OnRaidConversationUpdate});
}

void ConversationStore::OnGameStateUpdate(const GameState& gameState) {
    // Spans all three updates, because each of them changes its own list and also rebuilds the
    // merged one.
    const TransactionScope transaction(storeTrx);
    OnConversationUpdate(gameState.conversations);
    OnTransientConversationUpdate(gameState.transientConversations);
    OnRaidConversationUpdate(gameState.raidConversations);
}

void ConversationStore::InjectTutorialConversation(const Ref<TutorialConversation>& conversation) {
    Inject(tutorialConversations, New<TutorialConversationAdapter>(conversation));
}

void ConversationStore::InjectReviewConversation(const Ref<ReviewStage>& stage) {
    Inject(reviewConversations, New<ReviewConversationAdapter>(stage));
}

void ConversationStore::InjectMiniGameConversation(const Ref<MiniGameConversation>& conversation) {
    Inject(miniGameConversations, New<MiniGameConversationAdapter>(conversation));
}

bool ConversationStore::InjectStoryQuestConversation(const Ref<StoryQuestStage>& stage,
                                                     const Ref<StoryQuestStageInstance>& stageInstance) {
    // Compares the ids of the stage instances, so the check needs no new adapter and doesn't
    // depend on how adapters define equality.
    const auto isListed = [&](const Adapter& adapter) {
        return adapter.Cast<StoryQuestStageConversationAdapter>()->StageInstance()->instanceId ==
               stageInstance->instanceId;
    };
    if (std::ranges::any_of(storyQuestConversations, isListed))
        return false;
    Inject(storyQuestConversations, New<StoryQuestStageConversationAdapter>(stage, stageInstance));
    return true;
}

void ConversationStore::RemoveTutorialConversation(const Adapter& adapter) {
    // Null if no tutorial is running. Then the conversation is just removed.
    TutorialController* tutorial = TutorialController::RunningInstance();
    // Let the tutorial check what to do next, because some of its actions wait until this conversation is over.
    if (Remove(tutorialConversations, adapter) && tutorial)
        tutorial->TryCheck(/*repeatSubStep=*/true);
}

void ConversationStore::OnConversationUpdate(const Delivery<UserConversation>& receivedConversations) {
    // No value means that there is no news, so the list stays as it is. An empty vector, in
    // contrast, empties the list.
    if (!receivedConversations)
        return;
    ReplaceContents<UserConversationAdapter>(userConversations, *receivedConversations);
    RecalculateConversationsByPriority();
}

void ConversationStore::OnTransientConversationUpdate(
    const Delivery<UserTransientConversation>& receivedConversations) {
    // Here an empty vector changes nothing, because new conversations are only appended.
    if (!receivedConversations || receivedConversations->empty())
        return;
    // Earlier ones stay in the list, because they may not have been played yet.
    for (const Ref<UserTransientConversation>& instance : *receivedConversations) {
        if (instance && instance->conversation)
            transientConversations.Add(New<UserTransientConversationAdapter>(instance));
    }
    RecalculateConversationsByPriority();
}

void ConversationStore::OnRaidConversationUpdate(const Delivery<UserRaidConversation>& receivedConversations) {
    if (!receivedConversations)
        return;
    ReplaceContents<UserRaidConversationAdapter>(raidConversations, *receivedConversations);
    RecalculateConversationsByPriority();
}

void ConversationStore::Inject(Adapters& list, const Adapter& adapter) {
    // The callers create a new adapter each time, so this relies on `Equals`: a second adapter for
    // the same `MiniGameConversation` is dropped.
    if (list.Contains(adapter))
        return;
    // Stays open until the function returns, so it also covers the rebuild of the merged list.
    const TransactionScope transaction(list);
    list.Add(adapter);
    RecalculateConversationsByPriority();
}

bool ConversationStore::Remove(Adapters& list, const Adapter& adapter) {
    const TransactionScope transaction(list);
    // If nothing was removed, the merged list is still correct and needs no rebuild.
    if (!list.Remove(adapter))
        return false;
    RecalculateConversationsByPriority();
    return true;
}

void ConversationStore::RecalculateConversationsByPriority() {
    std::vector<Adapter> all;
    // A list for a new source has to be added here and to `storeTrx`. Otherwise its conversations
    // never reach the merged list.
    for (const Adapters* list :
         {&userConversations, &tutorialConversations, &reviewConversations, &miniGameConversations,
          &transientConversations, &raidConversations, &storyQuestConversations})
        all.insert(all.end(), list->begin(), list->end());
    // The pair compares the rank first and the name only on a tie: (1, "b") comes before (2, "a"),
    // but after (1, "a"). Played conversations that are still listed are included, since
    // `CanStart` rules them out later.
    SortBy(all,
           [](const Adapter& adapter) { return std::pair(adapter->GetSortRank(), adapter->GetConversationName()); });

    // The list is empty for a moment between the two steps, so they share one transaction.
    const TransactionScope transaction(conversationsByPriority);
    conversationsByPriority.Clear();
    conversationsByPriority.AddRange(std::move(all));
}

} // namespace Pellory
