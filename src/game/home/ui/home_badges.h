#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Shows how many construction slots are free. If no slot is free or no room can get another level, shows how many
/// constructions the player can complete, finish for free or ask for help with.
class ConstructionTimerMenuButtonBadgeDataSource : public AbstractBadgeDataSource {
private:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Shows 1 while a construction can be completed, or a room can be upgraded. Doesn't check whether the player can
/// afford the upgrade.
class UpgradableRoomBadgeDataSource : public AbstractBadgeDataSource {
private:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
