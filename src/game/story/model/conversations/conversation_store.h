#pragma once

#include "app/stores/base_store.h"
#include "game/story/model/conversations/conversation_adapter.h"
#include "observation/observable_list.h"

namespace Pellory {

struct GameState;
struct MiniGameConversation;
struct ReviewStage;
struct StoryQuestStage;
struct StoryQuestStageInstance;
struct TutorialConversation;

/// The conversations that wait to be played, by their source and all together by priority.
class ConversationStore : public BaseStore<ConversationStore> {
public:
    using Adapter = Ref<AbstractConversationInstanceAdapter>;
    using Adapters = ObservableList<Adapter>;

    ConversationStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// These add nothing while an equal conversation is listed.
    void InjectTutorialConversation(const Ref<TutorialConversation>& conversation);
    void InjectReviewConversation(const Ref<ReviewStage>& stage);
    void InjectMiniGameConversation(const Ref<MiniGameConversation>& conversation);
    /// A quest's dialogue or choice. False while one with that instance's id is listed.
    bool InjectStoryQuestConversation(const Ref<StoryQuestStage>& stage,
                                      const Ref<StoryQuestStageInstance>& stageInstance);

    void RemoveTutorialConversation(const Adapter& adapter);
    void RemoveReviewConversation(const Adapter& adapter) { Remove(reviewConversations, adapter); }
    void RemoveMiniGameConversation(const Adapter& adapter) { Remove(miniGameConversations, adapter); }
    void RemoveTransientConversation(const Adapter& adapter) { Remove(transientConversations, adapter); }
    /// Returns whether it was listed.
    bool RemoveStoryQuestConversation(const Adapter& adapter) { return Remove(storyQuestConversations, adapter); }

    Adapters userConversations;
    Adapters tutorialConversations;
    Adapters reviewConversations;
    Adapters miniGameConversations;
    Adapters transientConversations;
    Adapters raidConversations;
    Adapters storyQuestConversations;
    /// All of the above, the next to play first.
    Adapters conversationsByPriority;

private:
    template <class Instance>
    using Delivery = std::optional<std::vector<Ref<Instance>>>;

    /// Transient conversations add up; the other two lists are replaced, but for a talk that has begun.
    void OnConversationUpdate(const Delivery<UserConversation>& delivered);
    void OnTransientConversationUpdate(const Delivery<UserTransientConversation>& delivered);
    void OnRaidConversationUpdate(const Delivery<UserRaidConversation>& delivered);

    void Inject(Adapters& list, const Adapter& adapter);
    bool Remove(Adapters& list, const Adapter& adapter);
    void RecalculateConversationsByPriority();
};

} // namespace Pellory
