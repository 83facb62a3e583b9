#pragma once

#include "app/stores/base_store.h"
#include "game/chat/model/announcement_extension.h"
#include "game/chat/model/chat_avatar_cache.h"
#include "game/chat/model/chat_message_list.h"

#include <map>

namespace Nuvo {
class BaseUserKeyValueStorage;
}

namespace Pellory {

struct GameState;
struct GroupTopic;
struct UserGroupInfo;

struct ChatChannel : ChatMessageList {
    explicit ChatChannel(const char* lastReadKey) : lastReadKey(lastReadKey) {}

    /// Of the message that arrived last.
    int lastId = 0;
    /// The same of those that a poll has brought. The next asks for what follows, since whatever else brings messages
    /// may have left some out.
    int lastPolledId = 0;
    /// As it was saved, under its key, when the player logged in.
    ObservableObject<int> lastReadId;
    const char* const lastReadKey;
};

/// The world, cross-world and group channels, with their announcements. Screens read them through
/// `ChatStoreUtils`, which leaves out blocked players.
class ChatStore : public BaseStore<ChatStore> {
public:
    static constexpr const char* KEY_LAST_READ_GLOBAL_MESSAGE_ID = "last_read_global_message_id";
    static constexpr const char* KEY_LAST_READ_CROSS_GLOBAL_MESSAGE_ID = "last_read_cross_global_message_id";
    static constexpr const char* KEY_LAST_READ_GROUP_CHAT_ID = "last_read_group_chat_id";

    ChatStore();

    void OnGameStateUpdate(const GameState& gameState);
    /// Loads the read markers, once for each login.
    void PostLogin();
    /// Saves the channel's last id as its read marker.
    void ClearUnreadCount(const ChatChannel& channel) const;
    /// Forgets all that was said in the player's group.
    void DropGroupChat();

    int GlobalAnnouncementLastId() const;

    ChatChannel globalMessages{KEY_LAST_READ_GLOBAL_MESSAGE_ID};
    ChatChannel crossGlobalMessages{KEY_LAST_READ_CROSS_GLOBAL_MESSAGE_ID};
    ChatChannel groupChats{KEY_LAST_READ_GROUP_CHAT_ID};
    ObservableObject<Ref<GroupTopic>> groupTopic;
    /// Every category has its list.
    std::map<AnnouncementCategory, ChatMessageList> announcementsByCategory;
    ChatAvatarCache userAvatarMapping;

    /// For the next poll, like `ChatChannel::lastPolledId`; the first two by category number.
    Dictionary<int, int> globalAnnouncementLastIds;
    Dictionary<int, int> groupAnnouncementLastIds;
    int64_t groupCommentLastModifyTime = 0;

    /// By the server's clock.
    std::optional<int64_t> lastReportedMessageTimestamp;
    std::optional<int64_t> lastReportedWallCommentTimestamp;

    /// The page that the chat dialog showed last.
    int lastChannelViewedIndex = 0;

private:
    template <class Message>
    void AddChannelHook(const std::string& key, ChatChannel& channel);
    template <class Message>
    void AddAnnouncementHook(const std::string& key, bool global);
    void AddTimestampHook(const std::string& key, std::optional<int64_t>& timestamp);

    void ProcessMessage(ChatChannel& channel, const Ref<ChatMessage>& message, bool isPolled);
    void PruneChannel(ChatChannel& channel);
    void ProcessAnnouncement(const Ref<ChatMessage>& announcement, bool global, bool isPolled);
    void PruneAnnouncements();
    void ResetAnnouncements(bool global);
    Dictionary<int, int>& AnnouncementLastIds(bool global) {
        return global ? globalAnnouncementLastIds : groupAnnouncementLastIds;
    }

    void OnGroupTopicUpdate(const Ref<GroupTopic>& topic);
    void OnGroupInfoUpdate(const Ref<UserGroupInfo>& membership);

    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;
    /// The group whose chat is stored, or 0. Null until it is known whether there is one.
    std::optional<int> groupId;
};

} // namespace Pellory
