#pragma once

#include "game/story/model/conversations/conversation_adapter.h"

namespace Pellory {

/// Of what it inherits, only the message and the style are used.
struct MiniGameStage : ConversationStage {
    AbstractConversationStageAdapter::Character character;
    ConversationPosition bubblePosition = ConversationPosition::Left;
    ConversationBubbleAlignment bubbleAlignment = ConversationBubbleAlignment::TopLeft;
    std::string bubbleAddress;
};

/// One message by which the mini game explains itself. Equal by rank, name and the very same stage.
struct MiniGameConversation : Object {
    std::string conversationName;
    int sortRank = 0;
    Ref<MiniGameStage> stage;
    Callback<> onComplete;

    void Setup(Ref<MiniGameStage> message, Callback<> whenRead);
    void Complete() const { onComplete.InvokeIfSet(); }

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;
};

/// Equal by its conversation.
class MiniGameConversationAdapter : public AbstractConversationInstanceAdapter {
public:
    explicit MiniGameConversationAdapter(const Ref<MiniGameConversation>& conversation);

    int GetSortRank() const override { return miniGameConversation->sortRank; }
    std::string GetConversationName() const override { return miniGameConversation->conversationName; }
    const Stages& GetStageAdapters() override { return stages; }
    void PostComplete(const Handle<Component>& caller) override;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return miniGameConversation->GetHashCode(); }

private:
    Ref<MiniGameConversation> miniGameConversation;
    Stages stages;
};

} // namespace Pellory
