#include "game/chat/model/private_chat_store_utils.h"

#include "game/chat/model/block_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/core/records/user.h"

#include <algorithm>

namespace Pellory {

std::vector<int> PrivateChatStoreUtils::SortedPreviewUserIds() {
    const auto& previews = PrivateChatStore::Instance().previewsByUser;
    std::vector<int> userIds = previews.Keys();
    std::erase_if(userIds, &BlockStoreUtils::IsBlockedUser);
    Sort(userIds, [&](int a, int b) { return Compare(previews.At(b)->timestamp, previews.At(a)->timestamp); });
    return userIds;
}

Ref<User> PrivateChatStoreUtils::GetUser(int userId) {
    if (const Ref<User> user = PrivateChatStore::Instance().users.Get(userId))
        return user;
    const Ref<Relationship> followed = RelationshipStore::Instance().followed.Get(userId);
    return followed ? RelationshipExtension::ToUser(*followed) : nullptr;
}

std::optional<int> PrivateChatStoreUtils::GetLastIdForPolling(int otherUserId) {
    const PrivateChatStore& store = PrivateChatStore::Instance();
    const int* lastId = store.lastPrivateMessageIdsByUser.Find(otherUserId);
    if (!lastId)
        return std::nullopt;
    const Dictionary<int, Ref<PrivateMessage>>& messages = store.privateMessagesByUser.At(otherUserId);
    if (messages.IsEmpty())
        return *lastId;
    // The messages of a conversation have successive ids, so a missing id is a message that hasn't arrived.
    int lastIdBeforeGap = std::ranges::min(messages.Keys());
    while (lastIdBeforeGap < *lastId && messages.Contains(lastIdBeforeGap + 1))
        ++lastIdBeforeGap;
    return lastIdBeforeGap;
}

// Estimates the number of unread messages from friends.
int PrivateChatStoreUtils::GetAggregateBadgeCount() {
    const PrivateChatStore& store = PrivateChatStore::Instance();
    int fromFriends = 0;
    int fromOthers = 0;
    for (const auto& [userId, unreadCount] : store.unreadCountsByUser) {
        const Ref<Relationship> sender = RelationshipStore::Instance().followed.Get(userId);
        if (sender && !RelationshipExtension::IsBlocked(*sender) && RelationshipExtension::IsFriend(*sender))
            fromFriends += unreadCount;
        else
            fromOthers += unreadCount;
    }
    // Only the server's total counts the conversations that the client hasn't loaded. It may also count `fromOthers`,
    // so these are subtracted. If it doesn't count them, the difference is too low.
    const int total = store.totalUnreadCount;
    const int estimate = std::max(total - fromOthers, fromFriends);
    // `fromFriends` can be higher than the total, because the numbers of single conversations can be outdated: each
    // answer of `GetInbox` has the total, but may leave out conversations without new messages.
    return std::min(estimate, total);
}

} // namespace Pellory
