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

/// The conversations that wait to be played, the one that is being played, and some that were just played. There is a
/// list for each source, such as the tutorial, and one of all conversations by priority.
class ConversationStore : public BaseStore<ConversationStore> {
public:
    using Adapter = Ref<AbstractConversationInstanceAdapter>;
    using Adapters = ObservableList<Adapter>;

    ConversationStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// This and the next two functions add a conversation to the list of its kind, such as `tutorialConversations`.
    /// They do nothing if the list already contains an equal conversation.
    void InjectTutorialConversation(const Ref<TutorialConversation>& conversation);
    void InjectReviewConversation(const Ref<ReviewStage>& stage);
    void InjectMiniGameConversation(const Ref<MiniGameConversation>& conversation);
    /// Adds the dialogue or the choice of a quest's stage. Returns false if the list already contains a conversation
    /// for the same stage instance.
    bool InjectStoryQuestConversation(const Ref<StoryQuestStage>& stage,
                                      const Ref<StoryQuestStageInstance>& stageInstance);

    void RemoveTutorialConversation(const Adapter& adapter);
    void RemoveReviewConversation(const Adapter& adapter) { Remove(reviewConversations, adapter); }
    void RemoveMiniGameConversation(const Adapter& adapter) { Remove(miniGameConversations, adapter); }
    void RemoveTransientConversation(const Adapter& adapter) { Remove(transientConversations, adapter); }
    /// Removes the conversation from its list. Returns false if it wasn't there.
    bool RemoveStoryQuestConversation(const Adapter& adapter) { return Remove(storyQuestConversations, adapter); }

    Adapters userConversations;
    Adapters tutorialConversations;
    Adapters reviewConversations;
    Adapters miniGameConversations;
    Adapters transientConversations;
    Adapters raidConversations;
    Adapters storyQuestConversations;
    /// The conversations of all lists above, sorted by rank and then by name.
    Adapters conversationsByPriority;

private:
    template <class Instance>
    using Delivery = std::optional<std::vector<Ref<Instance>>>;

    /// This and the next two functions receive the conversations that the server sends. Transient conversations are
    /// added to the existing ones. The other two lists are replaced.
    void OnConversationUpdate(const Delivery<UserConversation>& receivedConversations);
    void OnTransientConversationUpdate(const Delivery<UserTransientConversation>& receivedConversations);
    void OnRaidConversationUpdate(const Delivery<UserRaidConversation>& receivedConversations);

    void Inject(Adapters& list, const Adapter& adapter);
    bool Remove(Adapters& list, const Adapter& adapter);
    void RecalculateConversationsByPriority();
};

} // namespace Pellory
