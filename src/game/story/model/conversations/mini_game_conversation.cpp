#include "game/story/model/conversations/mini_game_conversation.h"

#include "game/story/model/conversations/conversation_store.h"

namespace Pellory {
namespace {

class MiniGameStageAdapter : public StyledConversationStageAdapter {
public:
    explicit MiniGameStageAdapter(const Ref<MiniGameStage>& stage)
        : StyledConversationStageAdapter(stage->style), stage(stage) {}

    std::vector<Character> GetCharacters() const override { return {stage->character}; }
    std::string GetBubbleMessage() const override { return stage->stageMessage; }
    std::string GetBubblePrefabAddress() const override { return stage->bubbleAddress; }
    Position GetBubblePosition() const override { return stage->bubblePosition; }
    BubbleAlignment GetBubbleAlignment() const override { return stage->bubbleAlignment; }

private:
    Ref<MiniGameStage> stage;
};

} // namespace

void MiniGameConversation::Setup(Ref<MiniGameStage> message, Callback<> whenRead) {
    stage = std::move(message);
    onComplete = std::move(whenRead);
}

bool MiniGameConversation::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const MiniGameConversation*>(&other);
    return that && sortRank == that->sortRank && conversationName == that->conversationName && stage == that->stage;
}

int32_t MiniGameConversation::GetHashCode() const {
    return CombineHashes(sortRank, conversationName, stage);
}

MiniGameConversationAdapter::MiniGameConversationAdapter(const Ref<MiniGameConversation>& conversation)
    : miniGameConversation(conversation), stages{New<MiniGameStageAdapter>(conversation->stage)} {}

void MiniGameConversationAdapter::PostComplete(const Handle<Component>&) {
    // The store may hold the last reference to this adapter.
    const Ref<MiniGameConversation> played = miniGameConversation;
    ConversationStore::Instance().RemoveMiniGameConversation(this);
    played->Complete();
}

bool MiniGameConversationAdapter::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const MiniGameConversationAdapter*>(&other);
    return that && AreEqual(miniGameConversation, that->miniGameConversation);
}

} // namespace Pellory
