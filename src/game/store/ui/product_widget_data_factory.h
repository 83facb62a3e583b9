#pragma once

#include "runtime/value.h"

namespace Pellory {

class StoreProductContentsViewAdapter;
struct AbstractProductDetails;

/// Writes what tiles, product views and offers show of one product.
class ProductWidgetDataFactory {
public:
    /// The entries of the product's style, and over them its own fields.
    static void PopulateProductDetails(const ValueDictionary& data, const AbstractProductDetails& product);
    /// The adapter may be null.
    static void PopulateBasicInfo(const ValueDictionary& data, const AbstractProductDetails& product,
                                  const Ref<StoreProductContentsViewAdapter>& viewAdapter);
};

} // namespace Pellory
