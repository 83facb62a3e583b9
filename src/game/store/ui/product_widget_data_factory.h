#pragma once

#include "runtime/value.h"

namespace Pellory {

class StoreProductContentsViewAdapter;
struct AbstractProductDetails;
struct AbstractPromoProductDetails;

/// Fills the widget data of views that show a product. The parameter `viewAdapter` is null if the product has left the
/// catalogue, or if its price isn't known.
class ProductWidgetDataFactory {
public:
    using Adapter = Ref<StoreProductContentsViewAdapter>;

    /// Copies the product's style into the data, and then calls the functions below. Their values replace those of the
    /// style.
    static void PopulateProductDetails(const ValueDictionary& data, const AbstractProductDetails& product);

    static void PopulateBasicInfo(const ValueDictionary& data, const AbstractProductDetails& product,
                                  const Adapter& viewAdapter);
    /// Fills the label that praises the product, such as "3x Value".
    static void PopulateMacaron(const ValueDictionary& data, const AbstractProductDetails& product);
    static void PopulatePriceSavings(const ValueDictionary& data, const AbstractProductDetails& product,
                                     const Adapter& viewAdapter);
    // In this and the next two functions, `promo` is null if the product can't have dates, limits or cooldowns.
    static void PopulateAvailableAmount(const ValueDictionary& data, const AbstractPromoProductDetails* promo);
    static void PopulatePromoTimer(const ValueDictionary& data, const AbstractPromoProductDetails* promo);
    static void PopulateCooldownTimer(const ValueDictionary& data, const AbstractPromoProductDetails* promo);
    static void PopulateVipState(const ValueDictionary& data, const AbstractProductDetails& product);
};

} // namespace Pellory
