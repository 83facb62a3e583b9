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
    static void PopulateProductDetails(const DictionaryRef& data, const AbstractProductDetails& product);

    static void PopulateBasicInfo(const DictionaryRef& data, const AbstractProductDetails& product,
                                  const Adapter& viewAdapter);
    /// Fills the label that praises the product, such as "3x Value".
    static void PopulateMacaron(const DictionaryRef& data, const AbstractProductDetails& product);
    static void PopulatePriceSavings(const DictionaryRef& data, const AbstractProductDetails& product,
                                     const Adapter& viewAdapter);
    // In this and the next two functions, `promo` is null if the product can't have dates, limits or cooldowns.
    static void PopulateAvailableAmount(const DictionaryRef& data, const AbstractPromoProductDetails* promo);
    static void PopulatePromoTimer(const DictionaryRef& data, const AbstractPromoProductDetails* promo);
    static void PopulateCooldownTimer(const DictionaryRef& data, const AbstractPromoProductDetails* promo);
    static void PopulateVipState(const DictionaryRef& data, const AbstractProductDetails& product);
};

} // namespace Pellory
