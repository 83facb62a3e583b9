#pragma once

#include "observation/observation_set.h"

namespace Pellory {

struct AbstractProductDetails;

/// The changes of one product that a view can observe. Pass the results to `CallNowAndOnChange` or to an
/// `ObservationSet`.
class ProductObservations {
public:
    /// Notifies when the product's record in the catalogue or its price changes.
    static ObservationSource RecordOf(const AbstractProductDetails& product);
    /// Notifies when `StoreStore` adds, changes or removes the purchase cooldown of the product. The cooldown can then
    /// have a new timer, so call `CooldownTimerOf` again.
    static ObservationSource CooldownOf(const AbstractProductDetails& product);
    // Notifies when the timer of the purchase cooldown changes its state, but not when it is discarded. The next
    // function does this for the timer of the promotion.
    static ObservationSource CooldownTimerOf(const AbstractProductDetails& product);
    static ObservationSource PromoTimerOf(const AbstractProductDetails& product);
};

} // namespace Pellory
