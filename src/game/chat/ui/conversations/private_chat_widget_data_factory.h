#pragma once

#include "runtime/value.h"

namespace Pellory {

struct PrivateMessage;
struct User;

/// What private messages and the conversations of the inbox show.
class PrivateChatWidgetDataFactory {
public:
    /// The sender may be unknown.
    static void PopulatePrivateMessage(const ValueDictionary& row, const PrivateMessage& message,
                                       const Ref<User>& fromUser);

    /// The conversations with friends, the newest first. It uses the rows that are there again.
    static void PopulatePrivateMessagePreviews(const ValueList& rows);
    static void PopulatePrivateMessagePreview(const ValueDictionary& row, int userId, const Ref<User>& otherUser,
                                              const PrivateMessage& preview, int unreadCount);
    static bool ShouldShowMessageFromUser(int userId);
};

} // namespace Pellory
