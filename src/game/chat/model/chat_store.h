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

    int lastArrivedId = 0;
    /// The id of the last message that a chat poll has brought. The next poll asks for the messages after it. Pushes
    /// and the answers to other calls don't change this id, because earlier messages may still be missing then.
    int lastPolledId = 0;
    /// The id of the last message that the player had read when they logged in, or 0. It was saved under `lastReadKey`.
    ObservableObject<int> lastReadId;
    const char* const lastReadKey;
};

/// The messages and announcements of the three chat channels: one for the player's city, one for all cities, and one
/// for the player's crew.
class ChatStore : public BaseStore<ChatStore> {
public:
    static constexpr const char* KEY_LAST_READ_GLOBAL_MESSAGE_ID = "last_read_global_message_id";
    static constexpr const char* KEY_LAST_READ_CROSS_GLOBAL_MESSAGE_ID = "last_read_cross_global_message_id";
    static constexpr const char* KEY_LAST_READ_GROUP_CHAT_ID = "last_read_group_chat_id";

    ChatStore();

    void OnGameStateUpdate(const GameState& gameState);
    /// Loads the `lastReadId` of each channel from the player's storage. Further calls do nothing until the next login.
    void PostLogin();
    /// Marks all messages of the channel as read, by saving the id of the last one under the channel's `lastReadKey`.
    void ClearUnreadCount(const ChatChannel& channel) const;
    /// Removes the messages, the announcements and the topic of the player's crew from the store.
    void DropGroupChat();

    int GlobalAnnouncementLastId() const;

    ChatChannel globalMessages{KEY_LAST_READ_GLOBAL_MESSAGE_ID};
    ChatChannel crossGlobalMessages{KEY_LAST_READ_CROSS_GLOBAL_MESSAGE_ID};
    ChatChannel groupChats{KEY_LAST_READ_GROUP_CHAT_ID};
    ObservableObject<Ref<GroupTopic>> groupTopic;
    /// Contains a list for every category.
    std::map<AnnouncementCategory, ChatMessageList> announcementsByCategory;
    ChatAvatarCache userAvatarMapping;

    /// For each announcement category of the city's channel, the id of the last announcement that a chat poll has
    /// brought. The next poll asks for later announcements. The keys are values of `AnnouncementCategory`. The next
    /// field contains the same for the crew's channel.
    Dictionary<int, int> globalAnnouncementLastIds;
    Dictionary<int, int> groupAnnouncementLastIds;
    int64_t groupCommentLastModifyTime = 0;

    /// This and the next field say when the player last reported a chat message and a comment on a wall, by the
    /// server's clock.
    std::optional<int64_t> lastReportedMessageTimestamp;
    std::optional<int64_t> lastReportedWallCommentTimestamp;

    /// The index of the page that the chat dialog showed last. Other screens set it to open the dialog on a certain
    /// page.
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
    /// The id of the crew whose chat is stored, or 0 if the player is in no crew. Null until the game state has
    /// arrived.
    std::optional<int> groupId;
};

} // namespace Pellory
