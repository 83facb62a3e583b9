#pragma once

#include "game/services/badges/abstract_badge_data_source.h"
#include "game/social/chat/model/notice.h"

namespace Pellory {

/// Base of the sources that count unread notices.
class NoticeBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    /// Counts again whenever a notice of the category arrives or is viewed.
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

/// Counts the followers who are neither friends nor blocked.
class IncomingFriendRequestBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
