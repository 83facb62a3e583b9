#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct ChatMessage;

struct ChatAvatarInfo {
    int userAvatarId = 0;
    int userAvatarType = 0;
    /// The timestamp of the message that last changed the avatar.
    int64_t lastChangedTimestamp = 0;
    /// Roughly the number of messages by or about this player in `ChatStore`: some are still counted after they have
    /// been removed. At 0, the cache forgets the player.
    int count = 0;
};

/// Remembers the latest avatars of the other players in the chat, so that their older messages can also show them.
class ChatAvatarCache {
public:
    std::optional<int> GetAvatarId(int userId) const;

    /// Call this for each new message. Remembers the player's avatar if the message contains a newer one. When a
    /// message is removed, call the next function, so that the cache can forget players without messages.
    void UpdateUserAvatarMapping(const ChatMessage& message);
    void DecrementUserAvatarReferenceCount(std::optional<int> userId);

private:
    void RecordAvatar(std::optional<int> userId, std::optional<int> avatarType, std::optional<int> avatarId,
                      int64_t timestamp);

    Dictionary<int, ChatAvatarInfo> avatars;
};

} // namespace Pellory
