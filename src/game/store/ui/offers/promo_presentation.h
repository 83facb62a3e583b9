#pragma once

#include "observation/observation_set.h"
#include "runtime/value.h"
#include "ui/views/view_layer_pair.h"

#include <optional>

namespace Pellory {

struct AbstractPromoProductDetails;

/// The view that opens by itself to show a promotion, and the arguments of this view.
struct PromoPresentation {
    /// Returns the view and the arguments for this promotion. Null if the product has left the catalogue, or if its
    /// price isn't known.
    static std::optional<PromoPresentation> Of(const AbstractPromoProductDetails& promo);

    /// Returns true if the promotion can't be shown yet, because other views are in the way. Then runs `retry` when
    /// they have closed, and may run it again later, until `waiting` is cleared.
    static bool PostponeIfBlocked(ObservationSet& waiting, const ObserverCallback<>& retry);

    ViewLayerPair view;
    ListRef args;
};

} // namespace Pellory
