#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/store/ui/products_view_populator_helper.h"

namespace Pellory {

/// Base of the populators for views that show and sell one product.
class ProductsViewPopulatorBase : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<StoreProductContentsViewAdapter>& viewAdapter, bool fadeInBuyButton) {
        return {viewAdapter->productDetails->productId, viewAdapter, fadeInBuyButton};
    }

    static void Describe(Fields<ProductsViewPopulatorBase>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override { productsViewPopulatorHelper->Start(); }
    void StopRuntimePopulating() override { productsViewPopulatorHelper->Stop(); }
    void LogViewPresent() override;

    const AbstractProductDetails& Product() const { return productsViewPopulatorHelper->Product(); }

    /// Fills the widget data with the rewards that the product contains.
    virtual void PopulateRewards() = 0;

private:
    void PopulateProduct();

    Ref<ProductViewSettings> settings;
    Handle<BuyCountInputPopulator> buyCountInputPopulator;
    Ref<ProductsViewPopulatorHelper> productsViewPopulatorHelper;
};

} // namespace Pellory
