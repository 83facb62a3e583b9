#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Base of the badges that count marches.
class RealmBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
};

/// The group's rallies that the player may join.
class AvailableRallyBadgeDataSource : public RealmBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

/// The player's marches that stand about with nothing to do.
class IdleMarchBadgeDataSource : public RealmBadgeDataSource {
protected:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Enemies on their way to the player, without the rallies.
class IncomingAttackBadgeDataSource : public RealmBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

/// Enemy rallies against the player or the group.
class IncomingRallyBadgeDataSource : public RealmBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

} // namespace Pellory
