#pragma once

#include "game/chat/model/chat_badges.h"

namespace Pellory {

/// Shows a badge if the player can join a group, but is not a member of one.
class GroupBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the requests to join that the player may accept for their group. For a player without a group, counts the
/// invitations that they have not seen yet.
class GroupInviteBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;

private:
    void UpdateInviteCount();
};

/// Counts the gifts that the player can accept or reject.
class PendingGiftRequestBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the notices about allies that the player has not seen yet. If there are none, the count is 1 while the player
/// can collect resources that allies have earned.
class AllyBadgeDataSource : public NoticeBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
