/*
 * Binds the data keys of conversations and their messages to members, and makes two conversations
 * equal by id: a `Conversation` adds its id and trigger to the name, rank and messages that
 * `BaseConversation` describes.
 */
#include "game/story/records/conversation.h"

#include "runtime/fields.h"

namespace Pellory {

void ConversationStage::Describe(Fields<ConversationStage>& fields) {
    fields.Add("conversation_stage", &ConversationStage::conversationStage)
        .Add("character_asset", &ConversationStage::characterAsset)
        .Add("character_name", &ConversationStage::characterName)
        .Add("stage_message", &ConversationStage::stageMessage)
        .Add("on_right", &ConversationStage::onRight)
        .Add("audio_asset", &ConversationStage::audioAsset)
        .Add("style_asset", &ConversationStage::styleAsset)
        .Add("style", &ConversationStage::style);
}

void BaseConversation::Describe(Fields<BaseConversation>& fields) {
    fields.Add("conversation_name", &BaseConversation::conversationName)
        .Add("sort_rank", &BaseConversation::sortRank)
        .Add("stages", &BaseConversation::stages);
}

// The cast also accepts subclasses, so a `RaidConversation` with id 7 equals a plain
// `Conversation` with id 7. `GetHashCode` returns the id, so equal conversations must keep having
// equal ids.
bool Conversation::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const Conversation*>(&other);
    return that && id == that->id;
}

void Conversation::Describe(Fields<Conversation>& fields) {
    fields.Inherit<BaseConversation>()
        .Add("id", &Conversation::id)
        .Add("trigger_mode", &Conversation::triggerMode)
        .Add("trigger_category", &Conversation::triggerCategory);
}

} // namespace Pellory
