#pragma once

#include "app/stores/base_store.h"
#include "game/chat/records/private_message.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_list.h"

namespace Pellory {

struct OtherUser;
struct Relationship;

/// The player's conversations, each under the id of the other player. Unread counts come from the server alone.
class PrivateChatStore : public BaseStore<PrivateChatStore> {
public:
    PrivateChatStore();

    /// Gives the conversation its empty lists, unless it has them.
    void InitializeOtherUserIfNeeded(int otherUserId);
    /// Its messages end with the friendship, and whatever comes later begins anew. How much of them is unread stays,
    /// since the server's total may go on counting it.
    void ForgetMessages(int otherUserId);
    /// The name and the picture may have changed since the last message.
    void UpdateUser(const Relationship& other);

    ObservableDictionary<int, Ref<User>> users;
    /// The newest message that is known of each conversation.
    ObservableDictionary<int, Ref<PrivateMessage>> previewsByUser;
    /// Then by message id.
    Dictionary<int, Dictionary<int, Ref<PrivateMessage>>> privateMessagesByUser;
    /// The oldest first.
    ObservableDictionary<int, Ref<ObservableList<int>>> privateMessageIdListByUser;
    /// Every message, in the order they arrived.
    ObservableList<PrivateMessageKey> privateMessageIdList;
    ObservableDictionary<int, int> unreadCountsByUser;
    ObservableObject<int> totalUnreadCount;
    /// Of the newest preview that came with the inbox. The next time only later ones are asked for.
    int64_t lastInboxTimestamp = 0;
    /// The highest id among each conversation's messages, previews apart.
    ObservableDictionary<int, int> lastPrivateMessageIdsByUser;

private:
    using Previews = std::vector<Ref<PrivateMessagePreview>>;

    void OnPrivateMessagePreviewsUpdate(const Previews& previews, const std::optional<RequestView>& request);
    void OnPrivateMessagesUpdate(const Ref<PrivateMessageRecentHistory>& history);
    void OnOtherUserUpdate(const Ref<OtherUser>& otherUser);

    void ProcessPrivateMessage(int otherUserId, const Ref<PrivateMessage>& message);
    void UpdatePreviewIfNeeded(int otherUserId, const Ref<PrivateMessage>& message);
    void UpdateUnreadCountIfNeeded(int otherUserId, int messageId, int unreadCount);
    void PruneUsers();
};

} // namespace Pellory
