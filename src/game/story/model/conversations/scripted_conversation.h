#pragma once

#include "game/story/model/conversations/conversation_adapter.h"

namespace Pellory {

/// A message that the client makes up by itself. Of what it inherits, only the message and the style are used.
struct ScriptedStage : ConversationStage {
    AbstractConversationStageAdapter::Character character;
    ConversationPosition bubblePosition = ConversationPosition::Left;
    /// Otherwise the style decides.
    std::optional<ConversationBubbleAlignment> bubbleAlignment;
    std::string bubbleAddress;
};

/// A conversation of one such message. Equal by rank, name and the very same stage.
struct ScriptedConversation : Object {
    explicit ScriptedConversation(Ref<ScriptedStage> stage = nullptr) : stage(std::move(stage)) {}

    std::string conversationName;
    int sortRank = 0;
    Ref<ScriptedStage> stage;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;
};

/// Equal by its conversation.
class ScriptedConversationAdapter : public AbstractConversationInstanceAdapter {
public:
    explicit ScriptedConversationAdapter(const Ref<ScriptedConversation>& conversation);

    int GetSortRank() const override { return conversation->sortRank; }
    std::string GetConversationName() const override { return conversation->conversationName; }
    const Stages& GetStageAdapters() override { return stages; }

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return conversation->GetHashCode(); }

private:
    Ref<ScriptedConversation> conversation;
    Stages stages;
};

} // namespace Pellory
