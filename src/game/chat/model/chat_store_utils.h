#pragma once

#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

class ChatMessageList;
struct ChatMessage;
struct PrivateMessage;

/// The chat messages as the screens show them. Each call creates a new list, which is cheap because the lists are
/// short.
class ChatStoreUtils {
public:
    using Messages = std::vector<Ref<ChatMessage>>;

    /// Returns the messages sorted by id, without removed messages and without those of blocked players.
    static Messages FilterChatMessages(const ChatMessageList& channel);
    static Messages FilteredGlobalMessages();
    static Messages FilteredCrossGlobalMessages();
    static Messages FilteredGroupChats();

    /// Returns the newest message of each private conversation, sorted by time. The newest is last. Conversations with
    /// blocked players are left out.
    static std::vector<Ref<PrivateMessage>> PrivatePreviews();
    /// Returns the messages of all channels together with `PrivatePreviews`, sorted by time. The newest is last.
    static std::vector<Ref<Object>> CombineChatMessages();
    /// Returns the announcements of the city's channel if `global` is true, and those of the crew's channel otherwise.
    /// The newest is last.
    static Messages CombineAnnouncements(bool global);

    /// Returns the latest avatar of this player that the chat knows, or null.
    static std::optional<int> GetCachedUserAvatarId(std::optional<int> userId);
};

} // namespace Pellory
