#pragma once

#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct User;

class PrivateChatStoreUtils {
public:
    /// Returns the ids of the players with whom there are conversations, the one with the newest message first. Blocked
    /// players are left out.
    static std::vector<int> SortedPreviewUserIds();
    /// Looks for the user among the private conversations, and then among the players whom the player follows. Returns
    /// null if neither contains the user.
    static Ref<User> GetUser(int userId);
    /// Returns the id of the last message before the first missing one, or of the latest message if none is missing. A
    /// poll asks for the messages after it. Returns null if the conversation is unknown.
    static std::optional<int> GetLastIdForPolling(int otherUserId);
    /// Estimates the number of unread messages from friends who are not blocked.
    static int GetAggregateBadgeCount();
};

} // namespace Pellory
