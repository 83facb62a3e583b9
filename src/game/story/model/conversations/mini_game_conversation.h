/*
 * Lets a mini game show a single message and run a callback once the message has been played and
 * its adapter has left the store.
 */
#pragma once

#include "game/story/model/conversations/scripted_conversation.h"

namespace Pellory {

struct MiniGameStage : ScriptedStage {
    MiniGameStage() { bubbleAlignment = ConversationBubbleAlignment::TopLeft; }
};

/// A conversation with one message, which explains something about the mini game.
struct MiniGameConversation : ScriptedConversation {
    Callback<> onComplete;

    // Call this before an adapter is created, because the adapter's constructor reads the stage.
    void Setup(Ref<MiniGameStage> message, Callback<> whenRead);
    void Complete() const { onComplete.InvokeIfSet(); }
};

class MiniGameConversationAdapter : public ScriptedConversationAdapter {
public:
    explicit MiniGameConversationAdapter(const Ref<MiniGameConversation>& conversation)
        : ScriptedConversationAdapter(conversation), miniGameConversation(conversation) {}

    void PostComplete(const Handle<Component>& caller) override;

private:
    // The same object as in the base class, whose member is private and has no `onComplete`.
    Ref<MiniGameConversation> miniGameConversation;
};

} // namespace Pellory
