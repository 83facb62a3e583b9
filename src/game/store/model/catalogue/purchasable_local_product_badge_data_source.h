#pragma once

#include "game/common/badges/abstract_typed_badge_data_source.h"

namespace Pellory {

/// Counts the products that are marked as new, in total and for each tab of the shop. Products with the style
/// "no_badge" don't count. A local product can also be marked as new when the player becomes able to pay for it. So
/// this updates the marks when the player's possessions change.
class PurchasableLocalProductBadgeDataSource : public AbstractTypedBadgeDataSource {
protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
