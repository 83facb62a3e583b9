#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Counts the free construction slots while a room has a next level, or else the timers that wait for the player.
class ConstructionTimerMenuButtonBadgeDataSource : public AbstractBadgeDataSource {
private:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Lights while a construction can be completed or a room upgraded.
class UpgradableRoomBadgeDataSource : public AbstractBadgeDataSource {
private:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
