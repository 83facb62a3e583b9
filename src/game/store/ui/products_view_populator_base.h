#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/store/ui/products_view_populator_helper.h"

namespace Pellory {

/// The base of the views that show one product's contents and sell it.
class ProductsViewPopulatorBase : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const Ref<StoreProductContentsViewAdapter>& viewAdapter, bool fadeInBuyButton) {
        return {viewAdapter->productDetails->productId, viewAdapter, fadeInBuyButton};
    }

    static void Describe(Fields<ProductsViewPopulatorBase>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override { productsViewPopulatorHelper->Start(); }
    void StopRuntimePopulating() override { productsViewPopulatorHelper->Stop(); }
    void LogViewPresent() override;

    const AbstractProductDetails& Product() const { return productsViewPopulatorHelper->Product(); }

    /// What the view shows of the product's contents.
    virtual void PopulateRewards() = 0;

private:
    void PopulateProduct();

    Ref<ProductViewSettings> settings;
    Handle<BuyCountInputPopulator> buyCountInputPopulator;
    Ref<ProductsViewPopulatorHelper> productsViewPopulatorHelper;
};

} // namespace Pellory
