#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct ChatMessage;

struct ChatAvatarInfo {
    int userAvatarId = 0;
    int userAvatarType = 0;
    /// Of the message that last set the avatar.
    int64_t lastChangedTimestamp = 0;
    /// How many stored messages refer to it.
    int count = 0;
};

/// The latest avatar of each other player in the chat, so that their older messages can show it too.
class ChatAvatarCache {
public:
    std::optional<int> GetAvatarId(int userId) const;

    /// For a message that has just been stored, and for the sender of one that has been pruned.
    void UpdateUserAvatarMapping(const ChatMessage& message);
    void DecrementUserAvatarReferenceCount(std::optional<int> userId);

private:
    void Record(std::optional<int> userId, std::optional<int> avatarType, std::optional<int> avatarId,
                int64_t timestamp);

    Dictionary<int, ChatAvatarInfo> avatars;
};

} // namespace Pellory
