#pragma once

#include "game/chat/records/notice.h"
#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Base of the sources that count unread notices.
class NoticeBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    /// Updates the badge whenever a notice of this category arrives or is viewed.
    void WatchNotices(NoticeCategory category);
};

/// Counts the unread combat notices.
class CombatNoticeBadgeDataSource : public NoticeBadgeDataSource {
protected:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the unread mails.
class AnnouncementBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the unread private messages from friends.
class AggregatePrivateChatBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the incoming friend requests: followers who are neither friends nor blocked.
class IncomingFriendRequestBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
