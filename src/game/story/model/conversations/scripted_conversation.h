#pragma once

#include "game/story/model/conversations/conversation_adapter.h"

namespace Pellory {

/// A message that the client creates itself. Of the members of `ConversationStage`, only `stageMessage` and `style` are
/// used.
struct ScriptedStage : ConversationStage {
    AbstractConversationStageAdapter::Character character;
    ConversationPosition bubblePosition = ConversationPosition::Left;
    /// The alignment of the speech bubble. If it is null, the style decides.
    std::optional<ConversationBubbleAlignment> bubbleAlignment;
    std::string bubbleAddress;
};

/// A conversation with a single message. Two conversations are equal if they have the same rank, name and stage object.
struct ScriptedConversation : Object {
    explicit ScriptedConversation(Ref<ScriptedStage> stage = nullptr) : stage(std::move(stage)) {}

    std::string conversationName;
    int sortRank = 0;
    Ref<ScriptedStage> stage;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;
};

/// Plays a `ScriptedConversation`. Two adapters are equal if their conversations are equal.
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
