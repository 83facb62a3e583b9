#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Base of the badges that count marches.
class RealmBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
};

/// Counts the rallies of the player's crew that have room for more heroes and that the player hasn't joined.
class AvailableRallyBadgeDataSource : public RealmBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

/// Counts the player's marches that wait in a lobby.
class IdleMarchBadgeDataSource : public RealmBadgeDataSource {
protected:
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the enemy marches that are on their way to the player. Rallies aren't included.
class IncomingAttackBadgeDataSource : public RealmBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

/// Counts the enemy rallies that are on their way to the player or the crew.
class IncomingRallyBadgeDataSource : public RealmBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

} // namespace Pellory
