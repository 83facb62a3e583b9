/*
 * Wraps a stage made by the client in a stage adapter, so that it plays like one from the server,
 * and defines when two scripted conversations count as the same.
 */
#include "game/story/model/conversations/scripted_conversation.h"

namespace Pellory {
namespace {

class ScriptedStageAdapter : public StyledConversationStageAdapter {
public:
    explicit ScriptedStageAdapter(const Ref<ScriptedStage>& stage)
        : StyledConversationStageAdapter(stage->style), stage(stage) {}

    std::vector<Character> GetCharacters() const override { return {stage->character}; }
    std::string GetBubbleMessage() const override { return stage->stageMessage; }
    std::string GetBubblePrefabAddress() const override { return stage->bubbleAddress; }
    Position GetBubblePosition() const override { return stage->bubblePosition; }
    BubbleAlignment GetBubbleAlignment() const override {
        // Without an alignment of its own, the stage falls back to the style and then to the
        // bottom corner on the side of `bubblePosition`.
        return stage->bubbleAlignment.value_or(StyledConversationStageAdapter::GetBubbleAlignment());
    }

private:
    Ref<ScriptedStage> stage;
};

} // namespace

bool ScriptedConversation::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const ScriptedConversation*>(&other);
    return that && sortRank == that->sortRank && conversationName == that->conversationName && stage == that->stage;
}

int32_t ScriptedConversation::GetHashCode() const {
    // Uses the same three fields as `Equals`, so equal conversations have equal hashes.
    return CombineHashes(sortRank, conversationName, stage);
}

// The stage must be set by now, because its style is read here. A stage assigned to the
// conversation later isn't played by this adapter.
ScriptedConversationAdapter::ScriptedConversationAdapter(const Ref<ScriptedConversation>& conversation)
    : conversation(conversation), stages{New<ScriptedStageAdapter>(conversation->stage)} {}

bool ScriptedConversationAdapter::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const ScriptedConversationAdapter*>(&other);
    // Compares by content: two review adapters for one stage hold separate conversations, but both
    // have rank 0, an empty name and that stage, so they are equal.
    return that && AreEqual(conversation, that->conversation);
}

} // namespace Pellory
