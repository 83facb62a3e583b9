#include "game/chat/model/private_chat_store.h"

#include "app/base_application.h"
#include "game/chat/model/private_chat_api.h"
#include "game/chat/records/relationship.h"
#include "game/chat/ui/social_toast_producers.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/api/answered_path.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "net/remote_client.h"

namespace Pellory {

PrivateChatStore::PrivateChatStore() {
    storeTrx.AddAll(users, previewsByUser, privateMessageIdListByUser, privateMessageIdList, unreadCountsByUser);
    // `postDataCallback` runs after all hooks of an answer.
    const auto removeUsersWithoutPreview = [this](const Previews&) { PruneUsers(); };
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest(
        "private_message_previews", {this, &PrivateChatStore::OnPrivateMessagePreviewsUpdate},
        /*postDataCallback=*/{this, removeUsersWithoutPreview});
    MirrorMember("private_message_unread_count", totalUnreadCount);
    // `PrivateChatToastProducer` must learn of changes to `privateMessageIdList` before those to
    // `lastPrivateMessageIdsByUser`. Otherwise it could take new messages for old ones, and show no toasts for them.
    // Observers are notified in the order in which the observables were added, so this one is added later.
    storeTrx.Add(lastPrivateMessageIdsByUser);
    AddResponseHook("private_messages", {this, &PrivateChatStore::OnPrivateMessagesUpdate});
    AddResponseHook("other_user", {this, &PrivateChatStore::OnOtherUserUpdate});

    PelloryToastManager::TryRegisterProducer(New<PrivateChatToastProducer>());
}

void PrivateChatStore::InitializeOtherUserIfNeeded(int otherUserId) {
    if (!privateMessagesByUser.TryAdd(otherUserId, {}))
        return;
    const auto ids = New<ObservableList<int>>();
    storeTrx.Add(*ids);
    lastPrivateMessageIdsByUser.Put(otherUserId, 0);
    privateMessageIdListByUser.Put(otherUserId, ids);
}

void PrivateChatStore::ForgetMessages(int otherUserId) {
    previewsByUser.Remove(otherUserId);
    if (const Ref<ObservableList<int>> ids = privateMessageIdListByUser.Get(otherUserId)) {
        privateMessagesByUser.At(otherUserId).Clear();
        ids->Clear();
        lastPrivateMessageIdsByUser.Put(otherUserId, 0);
    }
}

void PrivateChatStore::UpdateUser(const Relationship& relationship) {
    const Ref<User> storedUser = users.Get(relationship.userId);
    if (!storedUser || (storedUser->username == relationship.username && storedUser->avatarId == relationship.avatarId))
        return;
    const Ref<User> user = New<User>(*storedUser);
    user->username = relationship.username;
    user->avatarId = relationship.avatarId;
    users.Put(relationship.userId, user);
}

void PrivateChatStore::OnPrivateMessagePreviewsUpdate(const Previews& previews,
                                                      const std::optional<RequestView>& request) {
    const bool isInbox = IsAnswerTo(PrivateChatAPI::inboxPath, request);
    for (const Ref<PrivateMessagePreview>& conversation : previews) {
        if (!conversation->otherUser || !conversation->preview)
            continue;
        const int otherUserId = conversation->otherUser->userId;
        // Adds an empty conversation if there is none.
        InitializeOtherUserIfNeeded(otherUserId);
        users.Put(otherUserId, conversation->otherUser);
        UpdatePreviewIfNeeded(otherUserId, conversation->preview);
        UpdateUnreadCountIfNeeded(otherUserId, /*latestMessageId=*/conversation->preview->id,
                                  conversation->unreadMessagesCount);
        if (isInbox)
            lastInboxTimestamp = std::max(lastInboxTimestamp, conversation->preview->timestamp);
    }
}

void PrivateChatStore::OnPrivateMessagesUpdate(const Ref<PrivateMessageRecentHistory>& history) {
    if (!history)
        return;
    const int otherUserId = history->otherUserId;
    InitializeOtherUserIfNeeded(otherUserId);
    if (history->messages.empty()) {
        // Updates the number of unread messages even if the answer contains no new messages, because the player may
        // have read some of the known ones. A new conversation gets this number with its first message.
        if (unreadCountsByUser.Contains(otherUserId))
            unreadCountsByUser.Put(otherUserId, history->unreadMessagesCount);
        return;
    }
    for (const Ref<PrivateMessage>& message : history->messages)
        ProcessPrivateMessage(otherUserId, message);

    const Dictionary<int, Ref<PrivateMessage>>& messages = privateMessagesByUser.At(otherUserId);
    privateMessageIdListByUser.At(otherUserId)->Sort([&](int a, int b) {
        return Compare(std::pair(messages.At(a)->timestamp, a), std::pair(messages.At(b)->timestamp, b));
    });

    const int lastId = lastPrivateMessageIdsByUser.At(otherUserId);
    UpdatePreviewIfNeeded(otherUserId, messages.At(lastId));
    UpdateUnreadCountIfNeeded(otherUserId, /*latestMessageId=*/lastId, history->unreadMessagesCount);
}

void PrivateChatStore::OnOtherUserUpdate(const Ref<OtherUser>& otherUser) {
    if (otherUser && otherUser->user)
        users.Put(otherUser->user->userId, otherUser->user);
}

// The conversation must exist. `InitializeOtherUserIfNeeded` adds it.
void PrivateChatStore::ProcessPrivateMessage(int otherUserId, const Ref<PrivateMessage>& message) {
    if (privateMessagesByUser.At(otherUserId).TryAdd(message->id, message)) {
        privateMessageIdList.Add({otherUserId, message->id});
        privateMessageIdListByUser.At(otherUserId)->Add(message->id);
    }
    if (message->id > lastPrivateMessageIdsByUser.At(otherUserId))
        lastPrivateMessageIdsByUser.Put(otherUserId, message->id);
}

void PrivateChatStore::UpdatePreviewIfNeeded(int otherUserId, const Ref<PrivateMessage>& message) {
    const Ref<PrivateMessage> stored = previewsByUser.Get(otherUserId);
    if (!stored || message->id > stored->id)
        previewsByUser.Put(otherUserId, message);
}

void PrivateChatStore::UpdateUnreadCountIfNeeded(int otherUserId, int latestMessageId, int unreadCount) {
    // Ignores `unreadCount` if the client already knows a later message, because the number may then be out of date.
    if (latestMessageId >= previewsByUser.At(otherUserId)->id &&
        latestMessageId >= lastPrivateMessageIdsByUser.At(otherUserId))
        unreadCountsByUser.Put(otherUserId, unreadCount);
}

void PrivateChatStore::PruneUsers() {
    for (const int userId : users.Keys()) {
        if (!previewsByUser.Contains(userId))
            users.Remove(userId);
    }
}

} // namespace Pellory
