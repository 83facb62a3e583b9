#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Counts the requests that the player can still help.
class TimerHelpBadgeDataSource : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
