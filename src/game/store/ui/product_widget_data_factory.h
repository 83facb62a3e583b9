#pragma once

#include "runtime/value.h"

namespace Pellory {

class StoreProductContentsViewAdapter;
struct AbstractProductDetails;
struct AbstractPromoProductDetails;

/// Writes what tiles, product views and offers show of one product. An adapter may always be null, as it is for a
/// product without a price.
class ProductWidgetDataFactory {
public:
    using Adapter = Ref<StoreProductContentsViewAdapter>;

    /// The entries of the product's style, and over them all that follows.
    static void PopulateProductDetails(const ValueDictionary& data, const AbstractProductDetails& product);

    static void PopulateBasicInfo(const ValueDictionary& data, const AbstractProductDetails& product,
                                  const Adapter& viewAdapter);
    /// The badge on the corner, as in "3x Value".
    static void PopulateMacaron(const ValueDictionary& data, const AbstractProductDetails& product);
    static void PopulatePriceSavings(const ValueDictionary& data, const AbstractProductDetails& product,
                                     const Adapter& viewAdapter);
    // The promotion is null for a product that is none.
    static void PopulateAvailableAmount(const ValueDictionary& data, const AbstractPromoProductDetails* promo);
    static void PopulatePromoTimer(const ValueDictionary& data, const AbstractPromoProductDetails* promo);
    static void PopulateCooldownTimer(const ValueDictionary& data, const AbstractPromoProductDetails* promo);
    static void PopulateVipState(const ValueDictionary& data, const AbstractProductDetails& product);
};

} // namespace Pellory
