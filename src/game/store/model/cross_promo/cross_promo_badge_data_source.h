#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Counts one while there is a promotion newer than the last that the player followed, once the realm is open.
class CrossPromoBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
