#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// The badge for a new game that the server advertises. It disappears when the player opens the page of an advertised
/// game.
class CrossPromoBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
