#pragma once

#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

class ChatMessageList;
struct ChatMessage;
struct PrivateMessage;

/// The chat as the screens show it. The lists are short, so each is made when it is asked for.
class ChatStoreUtils {
public:
    using Messages = std::vector<Ref<ChatMessage>>;

    /// In the order they arrived, without those of blocked players.
    static Messages FilterChatMessages(const ChatMessageList& channel);
    static Messages FilteredGlobalMessages();
    static Messages FilteredCrossGlobalMessages();
    static Messages FilteredGroupChats();

    /// The newest `PrivateMessage` of each conversation, the oldest first.
    static std::vector<Ref<PrivateMessage>> PrivatePreviews();
    /// All of these, merged by time. The newest is last.
    static std::vector<Ref<Object>> CombineChatMessages();
    /// Of the global categories or of the others, the oldest first.
    static Messages CombineAnnouncements(bool global);

    /// The player's latest avatar, if it is known.
    static std::optional<int> GetCachedUserAvatarId(std::optional<int> userId);
};

} // namespace Pellory
