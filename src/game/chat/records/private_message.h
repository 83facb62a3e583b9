#pragma once

#include "runtime/equality.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct User;

enum class PrivateMessageType { TEXT = 1 };

/// A message from one player to another. In a conversation, newer messages have higher ids.
struct PrivateMessage : Object {
    int id = 0;
    int fromUserId = 0;
    int toUserId = 0;
    int64_t timestamp = 0;
    std::string message;
    PrivateMessageType messageType = PrivateMessageType::TEXT;

    /// The message as rich text. Markup tags that the sender has written don't take effect.
    const std::string& ConvertedMessage() const;

    static void Describe(Fields<PrivateMessage>& fields);

private:
    mutable std::optional<std::string> convertedMessage;
};

/// A conversation in the inbox, with its newest message.
struct PrivateMessagePreview : Object {
    Ref<User> otherUser;
    Ref<PrivateMessage> preview;
    int unreadMessagesCount = 0;

    static void Describe(Fields<PrivateMessagePreview>& fields);
};

struct PrivateMessageRecentHistory : Object {
    int otherUserId = 0;
    int unreadMessagesCount = 0;
    std::vector<Ref<PrivateMessage>> messages;

    static void Describe(Fields<PrivateMessageRecentHistory>& fields);

private:
    void DropMissing() { std::erase(messages, nullptr); }
};

struct PrivateMessageKey {
    int otherUserId = 0;
    int messageId = 0;

    bool operator==(const PrivateMessageKey&) const = default;
    int32_t GetHashCode() const { return CombineHashes(otherUserId, messageId); }
    std::string ToString() const;
};

} // namespace Pellory
