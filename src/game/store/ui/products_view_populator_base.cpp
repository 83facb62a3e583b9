/*
 * Connects the life cycle of a product view to a `ProductsViewPopulatorHelper`, which does the
 * selling and observing. `RuntimeInitialize` creates the helper, and `RuntimeSetup` gives it the
 * product, which must happen before it starts or `Product` is called. The helper then calls back
 * `PopulateProduct` whenever the product may have changed.
 */
#include "game/store/ui/products_view_populator_base.h"

#include "app/metrics/shared_metrics_manager.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/ui/buy_count_input_populator.h"
#include "runtime/fields.h"

namespace Pellory {

void ProductsViewPopulatorBase::Describe(Fields<ProductsViewPopulatorBase>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &ProductsViewPopulatorBase::settings)
        .Add("buyCountInput", &ProductsViewPopulatorBase::buyCountInputPopulator);
}

void ProductsViewPopulatorBase::RuntimeInitialize() {
    productsViewPopulatorHelper = New<ProductsViewPopulatorHelper>(
        *this, widgetData, ObserverCallback<>{this, &ProductsViewPopulatorBase::PopulateProduct}, settings,
        buyCountInputPopulator);
    AddCallback("on_buy_clicked", [this] { productsViewPopulatorHelper->OnBuyClicked(); });
    AddCallback("on_buy_more_clicked", [this] { productsViewPopulatorHelper->OnBuyMoreClicked(); });
    AddCallback("on_watch_rewarded_video", [this] { productsViewPopulatorHelper->OnWatchRewardedVideo(); });
}

void ProductsViewPopulatorBase::RuntimeSetup(const ListRef& args) {
    std::string productId;
    Ref<StoreProductContentsViewAdapter> viewAdapter;
    bool fadeInBuyButton = false;
    // The order must match `BuildArgs`.
    ReadArguments(args, productId, viewAdapter, Optional(fadeInBuyButton));
    // Without an adapter, the product is looked up by its id.
    productsViewPopulatorHelper->SetProduct(
        viewAdapter ? viewAdapter : StoreService::GetViewAdapterForProduct(productId), fadeInBuyButton);
}

void ProductsViewPopulatorBase::PopulateProduct() {
    // The helper goes first, because it copies the product's style into the same data and could
    // otherwise overwrite the rewards.
    productsViewPopulatorHelper->PopulateProduct();
    PopulateRewards();
    SetDirty();
}

void ProductsViewPopulatorBase::LogViewPresent() {
    SharedMetricsManager::LogScreen(GetViewController()->viewAddress, {{"product_id", Product().productId}});
}

} // namespace Pellory
