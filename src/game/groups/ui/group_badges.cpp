/*
 * Computes the badge counts for groups, invitations, gifts and allies. In each source,
 * `CanObserve` checks that the needed stores exist, `Observe` subscribes to them, and
 * `UpdateBadgeCount` derives the number again from their current values. `Observe` uses the stores
 * without a check of its own, so `CanObserve` must have returned true before.
 */
#include "game/groups/ui/group_badges.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "game/inventory/model/resource_store.h"

namespace Pellory {
namespace {

bool CanCollectAllyResource() {
    return ResourceStore::Instance().unlootableResources.Get(AllyService::ALLY_RESOURCE_TYPE) > 0;
}

} // namespace

bool GroupBadgeDataSource::CanObserve() const {
    return GroupStore::TryInstance() && UnfoldingStore::TryInstance();
}

void GroupBadgeDataSource::Observe() {
    Watch(GroupStore::Instance().groupInfo);
    WatchUnfolding(UnfoldingStep::GROUP);
}

void GroupBadgeDataSource::UpdateBadgeCount() {
    // The count is 1 only for a player who has unlocked groups and is in none. It is a hint, not a
    // number of groups.
    const bool canJoinGroup = UnfoldingService::IsUnfolded(UnfoldingStep::GROUP) && !GroupService::IsInGroup();
    SetCount(canJoinGroup ? 1 : 0);
}

bool GroupInviteBadgeDataSource::CanObserve() const {
    return GroupStore::TryInstance() && UnfoldingStore::TryInstance();
}

void GroupInviteBadgeDataSource::Observe() {
    GroupStore& store = GroupStore::Instance();
    observations.Observe(store.groupInviteCount, {this, &GroupInviteBadgeDataSource::UpdateInviteCount});
    observations.Observe(store.groupInviteUnreadCount, {this, &GroupInviteBadgeDataSource::UpdateInviteCount});
    // Joining or leaving a group changes which of the two numbers applies, even if neither number
    // changes itself.
    Watch(store.activeGroupId);
    WatchUnfolding(UnfoldingStep::GROUP);
}

void GroupInviteBadgeDataSource::UpdateBadgeCount() {
    if (UnfoldingService::IsUnfolded(UnfoldingStep::GROUP))
        UpdateInviteCount();
}

void GroupInviteBadgeDataSource::UpdateInviteCount() {
    // With an invite count of 4 and an unread count of 1, a member of a group sees 4, and a player
    // without a group sees 1.
    const GroupStore& store = GroupStore::Instance();
    // For a member of a group, `groupInviteCount` is the number of requests to join that they may accept.
    SetCount(GroupService::IsInGroup() ? store.groupInviteCount : store.groupInviteUnreadCount);
}

bool PendingGiftRequestBadgeDataSource::CanObserve() const {
    return GiftStateStore::TryInstance();
}

void PendingGiftRequestBadgeDataSource::Observe() {
    Watch(GiftStateStore::Instance().numPendingGifts);
}

void PendingGiftRequestBadgeDataSource::UpdateBadgeCount() {
    // Uses the announced number of gifts, not the number of gifts held in the store, so the badge
    // does not depend on whether all of them have arrived.
    SetCount(GiftService::IsGiftingUnfolded() ? GiftStateStore::Instance().numPendingGifts.Val() : 0);
}

bool AllyBadgeDataSource::CanObserve() const {
    return NoticeStore::TryInstance() && ResourceStore::TryInstance() && UnfoldingStore::TryInstance();
}

void AllyBadgeDataSource::Observe() {
    WatchNotices(NoticeCategory::ALLY);
    // Collecting resources can change the count without any new notice, so the notices alone are
    // not enough.
    Watch(ResourceStore::Instance().unlootableResources);
    WatchUnfolding(UnfoldingStep::ALLY);
}

// The type of `std::max` is explicit because the arguments differ: the check for resources is a
// bool that becomes 0 or 1. With 3 new notices the count is 3, with or without resources. With no
// new notices it is 1 if there are resources, else 0.
void AllyBadgeDataSource::UpdateBadgeCount() {
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::ALLY))
        return;
    // Without new notices, the badge still shows whether there are resources to collect.
    SetCount(std::max<int>(NoticeStoreUtils::GetAllyNoticeCount(/*newOnly=*/true), CanCollectAllyResource()));
}

const Registration groupBadges([](TypeRegistry& types) {
    types.Add<GroupBadgeDataSource>()
        .Add<GroupInviteBadgeDataSource>()
        .Add<PendingGiftRequestBadgeDataSource>()
        .Add<AllyBadgeDataSource>();
});

} // namespace Pellory
