#pragma once

#include "runtime/value.h"

namespace Pellory {

struct PrivateMessage;
struct User;

/// Fills the widget data of the cells that show private messages and conversations.
class PrivateChatWidgetDataFactory {
public:
    /// `fromUser` is null if the client doesn't know the sender.
    static void PopulatePrivateMessage(const DictionaryRef& row, const PrivateMessage& message,
                                       const Ref<User>& fromUser);

    /// Fills `rows` with the conversations with friends, the newest first. Reuses the dictionaries that `rows` already
    /// contains.
    static void PopulatePrivateMessagePreviews(const ListRef& rows);
    static void PopulatePrivateMessagePreview(const DictionaryRef& row, int otherUserId, const Ref<User>& otherUser,
                                              const PrivateMessage& preview, int unreadCount);
    static bool ShouldShowMessageFromUser(int userId);
};

} // namespace Pellory
