#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Counts the chests that are still to be opened.
class ClanChestBadgeDataSource final : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
