#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Pellory {

/// Counts the contests with something to collect, once contests have unfolded.
class CompetitionBadgeDataSource final : public AbstractBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
