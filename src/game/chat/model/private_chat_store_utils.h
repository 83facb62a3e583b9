#pragma once

#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct User;

class PrivateChatStoreUtils {
public:
    /// The other players of the conversations, without blocked ones. The newest is first.
    static std::vector<int> SortedPreviewUserIds();
    /// From the conversations, or else from those whom the player follows, or else null.
    static Ref<User> GetUser(int userId);
    /// The last id before the first gap in the conversation. Nothing when the conversation is unknown.
    static std::optional<int> GetLastIdForPolling(int otherUserId);
    /// The unread messages from friends.
    static int GetAggregateBadgeCount();
};

} // namespace Pellory
