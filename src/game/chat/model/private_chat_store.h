#pragma once

#include "app/stores/base_store.h"
#include "game/chat/records/private_message.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_list.h"

namespace Pellory {

struct OtherUser;
struct Relationship;

/// The player's private conversations. The keys of the dictionaries are the ids of the other players.
class PrivateChatStore : public BaseStore<PrivateChatStore> {
public:
    PrivateChatStore();

    /// Adds an empty conversation with the other player, unless the store already contains one.
    void InitializeOtherUserIfNeeded(int otherUserId);
    /// Removes all messages of the conversation with a former friend, including the one in `previewsByUser`. The number
    /// of unread messages stays, because the server's total may still include them.
    void ForgetMessages(int otherUserId);
    /// Stores the new name and avatar of another player. Does nothing if the store doesn't contain this player.
    void UpdateUser(const Relationship& relationship);

    ObservableDictionary<int, Ref<User>> users;
    /// The newest known message of each conversation.
    ObservableDictionary<int, Ref<PrivateMessage>> previewsByUser;
    /// The messages of each conversation. The keys of the inner dictionaries are message ids.
    Dictionary<int, Dictionary<int, Ref<PrivateMessage>>> privateMessagesByUser;
    /// The ids of each conversation's messages, sorted by time. The newest is last.
    ObservableDictionary<int, Ref<ObservableList<int>>> privateMessageIdListByUser;
    /// The keys of all messages, in the order in which they arrived. Messages of ended conversations stay in this list.
    ObservableList<PrivateMessageKey> privateMessageIdList;
    ObservableDictionary<int, int> unreadCountsByUser;
    ObservableObject<int> totalUnreadCount;
    /// The timestamp of the newest message in the answers to `PrivateChatAPI::GetInbox`. The next call sends it, so
    /// that the server leaves out conversations without messages since then.
    int64_t lastInboxTimestamp = 0;
    /// The highest id among the messages of each conversation, or 0. Messages that are only in `previewsByUser` don't
    /// count.
    ObservableDictionary<int, int> lastPrivateMessageIdsByUser;

private:
    using Previews = std::vector<Ref<PrivateMessagePreview>>;

    void OnPrivateMessagePreviewsUpdate(const Previews& previews, const std::optional<RequestView>& request);
    void OnPrivateMessagesUpdate(const Ref<PrivateMessageRecentHistory>& history);
    void OnOtherUserUpdate(const Ref<OtherUser>& otherUser);

    void ProcessPrivateMessage(int otherUserId, const Ref<PrivateMessage>& message);
    void UpdatePreviewIfNeeded(int otherUserId, const Ref<PrivateMessage>& message);
    void UpdateUnreadCountIfNeeded(int otherUserId, int latestMessageId, int unreadCount);
    void PruneUsers();
};

} // namespace Pellory
