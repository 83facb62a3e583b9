#include "game/chat/model/chat_store.h"

#include "app/base_application.h"
#include "app/storage/base_user_key_value_storage.h"
#include "game/chat/records/chat_message.h"
#include "game/core/api/answered_path.h"
#include "game/core/api/poll_api.h"
#include "game/core/records/game_state.h"
#include "game/groups/records/group.h"
#include "net/remote_client.h"

#include <algorithm>

namespace Pellory {

template <class Message>
void ChatStore::AddChannelHook(const std::string& key, ChatChannel& channel) {
    storeTrx.AddAll(channel.idList, channel.lastReadId);
    const auto onMessages = [this, &channel](const std::vector<Ref<Message>>& messages,
                                             const std::optional<RequestView>& request) {
        // The next poll begins after the last polled message. Pushed ones don't count for this.
        const bool isPolled = IsAnswerTo(PollAPI::chatPath, request);
        for (const Ref<Message>& message : messages)
            ProcessMessage(channel, message, isPolled);
        PruneChannel(channel);
    };
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest(key, {this, onMessages});
}

template <class Message>
void ChatStore::AddAnnouncementHook(const std::string& key, bool global) {
    // Sets the ids of the last polled announcements to 0, so that the first poll asks for all announcements.
    ResetAnnouncements(global);
    const auto onAnnouncements = [this, global](const std::vector<Ref<Message>>& announcements,
                                                const std::optional<RequestView>& request) {
        // The next poll begins after the last polled announcement. Pushed ones don't count for this.
        const bool isPolled = IsAnswerTo(PollAPI::chatPath, request);
        for (const Ref<Message>& announcement : announcements)
            ProcessAnnouncement(announcement, global, isPolled);
        PruneAnnouncements();
    };
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest(key, {this, onAnnouncements});
}

void ChatStore::AddTimestampHook(const std::string& key, std::optional<int64_t>& timestamp) {
    AddResponseHook(key, {this, [&timestamp](const std::optional<int64_t>& received) { timestamp = received; }});
}

ChatStore::ChatStore() {
    AddChannelHook<GlobalMessage>("global_messages", globalMessages);
    AddChannelHook<GlobalMessage>("cross_global_messages", crossGlobalMessages);
    AddChannelHook<GroupChat>("group_chat", groupChats);

    // `AddChannelHook` has added the observables of the channels to the store's transaction, `storeTrx`.
    storeTrx.Add(groupTopic);
    AddResponseHook("group_topic", {this, &ChatStore::OnGroupTopicUpdate});

    for (const AnnouncementCategory category : EnumValues<AnnouncementCategory>())
        storeTrx.Add(announcementsByCategory[category].idList);
    AddAnnouncementHook<GroupChat>("group_chat_announcements", /*global=*/false);
    AddAnnouncementHook<GlobalMessage>("global_chat_announcements", /*global=*/true);

    // This hook must run before the hooks for messages. It removes the old crew's chat before the new crew's chat from
    // the same answer is stored. It does run first, because hooks run in the order in which their keys were first
    // added, and `GroupStore` has already added a hook for "group_info".
    AddResponseHook("group_info", {this, &ChatStore::OnGroupInfoUpdate});
    AddTimestampHook("last_reported_message_timestamp", lastReportedMessageTimestamp);
    AddTimestampHook("last_reported_wall_comment_timestamp", lastReportedWallCommentTimestamp);
}

void ChatStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    PostLogin();
    OnGroupInfoUpdate(gameState.groupInfo);
    lastReportedMessageTimestamp = gameState.lastReportedMessageTimestamp;
    lastReportedWallCommentTimestamp = gameState.lastReportedWallCommentTimestamp;
}

void ChatStore::PostLogin() {
    BaseUserKeyValueStorage* storage = BaseUserKeyValueStorage::TryInstance();
    if (!storage || persistentKeyValueStorage == storage)
        return;
    persistentKeyValueStorage = storage;
    for (ChatChannel* channel : {&globalMessages, &groupChats, &crossGlobalMessages})
        channel->lastReadId.SetVal(storage->GetInt(channel->lastReadKey, 0));
}

void ChatStore::ClearUnreadCount(const ChatChannel& channel) const {
    if (persistentKeyValueStorage)
        persistentKeyValueStorage->SetInt(channel.lastReadKey, channel.lastArrivedId);
}

int ChatStore::GlobalAnnouncementLastId() const {
    return std::ranges::max(globalAnnouncementLastIds.Values());
}

void ChatStore::ProcessMessage(ChatChannel& channel, const Ref<ChatMessage>& message, bool isPolled) {
    // The server sends announcements in lists of their own, and `ProcessAnnouncement` handles them.
    if (ChatMessageExtension::IsAnnouncement(*message))
        return;
    channel.lastArrivedId = message->id;
    // A pushed message doesn't change after which one the next poll begins, because earlier ones may still be missing.
    if (isPolled)
        channel.lastPolledId = message->id;
    if (channel.Add(message))
        userAvatarMapping.UpdateUserAvatarMapping(*message);
}

void ChatStore::PruneChannel(ChatChannel& channel) {
    for (const Ref<ChatMessage>& removedMessage : channel.Prune())
        userAvatarMapping.DecrementUserAvatarReferenceCount(removedMessage->userId);
}

void ChatStore::ProcessAnnouncement(const Ref<ChatMessage>& announcement, bool global, bool isPolled) {
    const auto category = AnnouncementExtension::GetAnnouncementCategory(*announcement, global);
    if (!category)
        return;
    // A pushed announcement doesn't change after which one the next poll begins, because earlier ones may still be
    // missing.
    if (isPolled)
        AnnouncementLastIds(global).Set(static_cast<int>(*category), announcement->id);
    if (announcementsByCategory.at(*category).Add(announcement))
        userAvatarMapping.UpdateUserAvatarMapping(*announcement);
}

void ChatStore::PruneAnnouncements() {
    for (auto& [category, announcements] : announcementsByCategory)
        announcements.Prune();
}

void ChatStore::ResetAnnouncements(bool global) {
    AnnouncementLastIds(global).Clear();
    for (auto& [category, announcements] : announcementsByCategory) {
        if (AnnouncementExtension::IsGlobal(category) == global) {
            announcements.Clear();
            // After this, the next poll asks for all announcements of the category.
            AnnouncementLastIds(global).Add(static_cast<int>(category), /*lastId=*/0);
        }
    }
}

void ChatStore::OnGroupTopicUpdate(const Ref<GroupTopic>& topic) {
    if (topic && (!groupTopic.Val() || topic->id >= groupTopic.Val()->id))
        groupTopic.SetVal(topic);
}

void ChatStore::OnGroupInfoUpdate(const Ref<UserGroupInfo>& membership) {
    const int newGroupId = membership ? membership->groupId : 0;
    // At the first update, `DropGroupChat` would lose the stored id of the last message that the player has read.
    const bool isFirstUpdate = !groupId.has_value();
    const bool isInNoCrew = newGroupId == 0;
    // Removes the crew chat even if the player was in no crew before, because it may still contain a message to an
    // earlier crew. This happens if the player sent a message and left that crew before the server's answer arrived.
    if (!isFirstUpdate && (isInNoCrew || groupId != newGroupId))
        DropGroupChat();
    groupId = newGroupId;
}

void ChatStore::DropGroupChat() {
    groupChats.Clear();
    groupChats.lastArrivedId = groupChats.lastPolledId = 0;
    ClearUnreadCount(groupChats);
    ResetAnnouncements(/*global=*/false);
    groupTopic.SetVal(nullptr);
}

} // namespace Pellory
