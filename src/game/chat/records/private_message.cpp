/*
 * Lists the fields of the private chat records under their data keys and provides two derived
 * values: a message's rich text and a printable form of a message key.
 */
#include "game/chat/records/private_message.h"

#include "game/core/records/player_text.h"
#include "game/core/records/user.h"
#include "runtime/format.h"

namespace Pellory {

const std::string& PrivateMessage::ConvertedMessage() const {
    // The first call converts the text and the later ones return the same stored string. A change
    // to `message` after that doesn't reach it, so the message must be complete before anyone asks
    // for the rich text.
    if (!convertedMessage)
        convertedMessage = PlayerText::ToRichText(message);
    return *convertedMessage;
}

void PrivateMessage::Describe(Fields<PrivateMessage>& fields) {
    fields.Add("id", &PrivateMessage::id)
        .Add("from_user_id", &PrivateMessage::fromUserId)
        .Add("to_user_id", &PrivateMessage::toUserId)
        .Add("timestamp", &PrivateMessage::timestamp)
        .Add("message", &PrivateMessage::message)
        .Add("message_type", &PrivateMessage::messageType);
}

void PrivateMessagePreview::Describe(Fields<PrivateMessagePreview>& fields) {
    fields.Add("other_user", &PrivateMessagePreview::otherUser)
        .Add("preview", &PrivateMessagePreview::preview)
        .Add("unread_messages_count", &PrivateMessagePreview::unreadMessagesCount);
}

void PrivateMessageRecentHistory::Describe(Fields<PrivateMessageRecentHistory>& fields) {
    // `DropMissing` runs once the fields have been read and erases null messages, so code that
    // walks `messages` doesn't meet them.
    fields.Add("other_user_id", &PrivateMessageRecentHistory::otherUserId)
        .Add("unread_messages_count", &PrivateMessageRecentHistory::unreadMessagesCount)
        .Add("messages", &PrivateMessageRecentHistory::messages)
        .AfterRead(&PrivateMessageRecentHistory::DropMissing);
}

std::string PrivateMessageKey::ToString() const {
    // For example, user 7 and message 42 give "(7, 42)".
    return Format("({0}, {1})", otherUserId, messageId);
}

} // namespace Pellory
