#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Counts the player's unopened crew chests. Those that belong to an inactive `ClanChestGroup` don't count.
class ClanChestBadgeDataSource final : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
