#include "game/story/model/conversations/mini_game_conversation.h"

#include "game/story/model/conversations/conversation_store.h"

namespace Pellory {

void MiniGameConversation::Setup(Ref<MiniGameStage> message, Callback<> whenRead) {
    stage = std::move(message);
    onComplete = std::move(whenRead);
}

void MiniGameConversationAdapter::PostComplete(const Handle<Component>&) {
    // Keep another reference to the conversation until `Complete` has run. This adapter may be destroyed as soon as it
    // is removed from the store.
    const Ref<MiniGameConversation> playedConversation = miniGameConversation;
    ConversationStore::Instance().RemoveMiniGameConversation(this);
    playedConversation->Complete();
}

} // namespace Pellory
