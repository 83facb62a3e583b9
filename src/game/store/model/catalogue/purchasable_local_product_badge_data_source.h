#pragma once

#include "game/common/badges/abstract_typed_badge_data_source.h"

namespace Pellory {

/// Counts the products that are marked as new, in all and by tab. While it observes, the marks follow what the
/// player can afford.
class PurchasableLocalProductBadgeDataSource : public AbstractTypedBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
