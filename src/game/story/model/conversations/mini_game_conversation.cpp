#include "game/story/model/conversations/mini_game_conversation.h"

#include "game/story/model/conversations/conversation_store.h"

namespace Pellory {

void MiniGameConversation::Setup(Ref<MiniGameStage> message, Callback<> whenRead) {
    stage = std::move(message);
    onComplete = std::move(whenRead);
}

void MiniGameConversationAdapter::PostComplete(const Handle<Component>&) {
    // Keep another reference to the conversation, so that `Complete` doesn't need this adapter after its removal from
    // the store.
    const Ref<MiniGameConversation> playedConversation = miniGameConversation;
    ConversationStore::Instance().RemoveMiniGameConversation(this);
    playedConversation->Complete();
}

} // namespace Pellory
