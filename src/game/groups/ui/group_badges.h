#pragma once

#include "game/chat/model/chat_badges.h"

namespace Pellory {

/// A mark while the player could join a group and has not.
class GroupBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the invitations: the group's for a member, and otherwise the unread ones to the player.
class GroupInviteBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;

private:
    void UpdateInviteCount();
};

/// Counts the gifts that wait for the player.
class PendingGiftRequestBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the unread ally notices. Without any, it is a mark while earnings wait to be collected.
class AllyBadgeDataSource : public NoticeBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
