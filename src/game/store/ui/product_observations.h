#pragma once

#include "observation/observation_set.h"

namespace Pellory {

struct AbstractProductDetails;

/// What can change about a product that is on the screen, as sources for `KeepFilled` and `ObservationSet`.
class ProductObservations {
public:
    /// Its record in the catalogue, and its price.
    static ObservationSource Record(const AbstractProductDetails& product);
    /// Whether it is in a purchase cooldown. With each one begins another timer.
    static ObservationSource Cooldown(const AbstractProductDetails& product);
    // The states of its timers. Their ends are heard when the time has come.
    static ObservationSource CooldownTimer(const AbstractProductDetails& product);
    static ObservationSource PromoTimer(const AbstractProductDetails& product);
};

} // namespace Pellory
