#pragma once

#include "observation/observation_set.h"
#include "runtime/value.h"
#include "ui/views/view_layer_pair.h"

#include <optional>

namespace Pellory {

struct AbstractPromoProductDetails;

/// The view of a promotion that opens by itself.
struct PromoPresentation {
    /// Nothing for a product that cannot be shown, since it has no price.
    static std::optional<PromoPresentation> Of(const AbstractPromoProductDetails& promo);

    /// Whether other views are in the way. If so, `retry` is called once they have gone, unless `waiting` is cleared.
    static bool MustWait(ObservationSet& waiting, const ObserverCallback<>& retry);

    ViewLayerPair pair;
    ValueList args;
};

} // namespace Pellory
