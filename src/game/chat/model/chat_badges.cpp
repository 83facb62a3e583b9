/*
 * Supplies the numbers on the badges for notices, mail, private chats and friend requests. In each
 * source, `CanObserve` tests whether a store exists yet, `Observe` names the values whose changes
 * matter, and `UpdateBadgeCount` works out the whole number again instead of adjusting the old
 * one. A value that affects the count must therefore be watched, or the badge goes stale.
 */
#include "game/chat/model/chat_badges.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/mail_store.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/model/relationship_store.h"

namespace Pellory {

bool NoticeBadgeDataSource::CanObserve() const {
    return NoticeStore::TryInstance();
}

void NoticeBadgeDataSource::WatchNotices(NoticeCategory category) {
    NoticeStore& store = NoticeStore::Instance();
    Watch(store.notices.at(category), store.lastViewedIds);
    // This callback also runs if the player views notices again. The count then stays the same.
    const auto recount = RecountCallback();
    store.AddNoticeViewedCallback(category, recount);
    // Captures the same `recount` that was added above, so that the store can find the callback to
    // remove. Without the removal, the store would keep calling a source that has stopped
    // observing.
    const auto removeCallback = [&store, category, recount] { store.RemoveNoticeViewedCallback(category, recount); };
    observations.Add(/*removal=*/{&store, removeCallback});
}

void CombatNoticeBadgeDataSource::Observe() {
    WatchNotices(NoticeCategory::COMBAT);
}

void CombatNoticeBadgeDataSource::UpdateBadgeCount() {
    SetCount(NoticeStoreUtils::GetNewCombatNoticeCount());
}

bool AnnouncementBadgeDataSource::CanObserve() const {
    return MailStore::TryInstance();
}

void AnnouncementBadgeDataSource::Observe() {
    Watch(MailStore::Instance().unreadCount);
}

void AnnouncementBadgeDataSource::UpdateBadgeCount() {
    SetCount(MailStore::Instance().unreadCount);
}

bool AggregatePrivateChatBadgeDataSource::CanObserve() const {
    return PrivateChatStore::TryInstance();
}

// Blocking someone or changing whom the player follows can alter the total without any new
// message, so those dictionaries are watched along with the unread counts.
void AggregatePrivateChatBadgeDataSource::Observe() {
    PrivateChatStore& store = PrivateChatStore::Instance();
    Watch(store.totalUnreadCount, store.unreadCountsByUser, BlockStore::Instance().blockedUsers,
          RelationshipStore::Instance().followed);
}

void AggregatePrivateChatBadgeDataSource::UpdateBadgeCount() {
    SetCount(PrivateChatStoreUtils::GetAggregateBadgeCount());
}

// Both stores must exist, because `Observe` uses the instances of both.
bool IncomingFriendRequestBadgeDataSource::CanObserve() const {
    return RelationshipStore::TryInstance() && BlockStore::TryInstance();
}

void IncomingFriendRequestBadgeDataSource::Observe() {
    Watch(RelationshipStore::Instance().followers, BlockStore::Instance().blockedUsers);
}

void IncomingFriendRequestBadgeDataSource::UpdateBadgeCount() {
    // With five followers, of whom two are friends and one is blocked, the count is 2.
    int count = 0;
    // A follower who isn't a friend has sent a friend request.
    for (const auto& [userId, follower] : RelationshipStore::Instance().followers) {
        if (!RelationshipExtension::IsFriend(*follower) && !RelationshipExtension::IsBlocked(*follower))
            ++count;
    }
    SetCount(count);
}

// A global object, so no function has to call it. The function it receives adds the same four
// types as `RegisterChatTypes`.
const Registration chatBadges([](TypeRegistry& types) {
    types.Add<AnnouncementBadgeDataSource>()
        .Add<CombatNoticeBadgeDataSource>()
        .Add<IncomingFriendRequestBadgeDataSource>()
        .Add<AggregatePrivateChatBadgeDataSource>();
});

} // namespace Pellory
