#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"

namespace Pellory {

/// The base of the views that show a product's contents.
class ProductsViewPopulatorBase : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const Ref<StoreProductContentsViewAdapter>& viewAdapter, bool fadeInBuyButton) {
        return {viewAdapter->productDetails->productId, viewAdapter, fadeInBuyButton};
    }

    // TODO(ProductsViewPopulatorBase): the set-up, the observations and the buy callbacks.
};

} // namespace Pellory
