/*
 * Lists the products that grant attributes of one group and sells them. `RuntimeSetup` has to
 * store the group's name and context first, because each run of `Populate` reads them. Products go
 * from `GetProducts` into `widgetData["products"]`, and each offer there carries the adapter that
 * `OnBuy` takes. `OnBuy` then opens the contents view of a bundle or starts a purchase.
 */
#include "game/store/ui/purchase_attribute_group_populator.h"

#include "engine/data/type_registry.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/product_widget_data_factory.h"
#include "game/store/ui/products_view_populator_base.h"
#include "game/store/ui/ui_store_service.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {

void PurchaseAttributeGroupPopulator::RuntimeInitialize() {
    AddCallback("on_buy", &PurchaseAttributeGroupPopulator::OnBuy);
}

void PurchaseAttributeGroupPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, attributeGroupName, Optional(attributeContext));
}

void PurchaseAttributeGroupPopulator::StartRuntimePopulating() {
    StoreStore& store = StoreStore::Instance();
    // `Populate` is virtual, so an override in a subclass runs here too, both at once and after
    // each change.
    CallNowAndOnChange(&PurchaseAttributeGroupPopulator::Populate, store.localStoreProductDetails,
                       store.iapProductDetails, store.nativeProducts);
}

void PurchaseAttributeGroupPopulator::Populate() {
    PopulateProducts(GetProducts());
}

StoreService::Products PurchaseAttributeGroupPopulator::GetProducts() const {
    StoreService::Products products;
    // Keeps the first occurrence of each product and thus the order of the service: A, B, A
    // becomes A, B.
    for (const auto& product : StoreService::GetProductsGrantingAttributeGroup(attributeGroupName, attributeContext)) {
        if (std::ranges::find(products, product) == products.end())
            products.push_back(product);
    }
    return products;
}

void PurchaseAttributeGroupPopulator::PopulateProducts(const StoreService::Products& products) {
    const ListRef offers;
    for (const Ref<AbstractProductDetails>& product : products) {
        const DictionaryRef offer;
        ProductWidgetDataFactory::PopulateProductDetails(offer, *product);
        // The list holds the arguments for `OnBuy`. Its single entry may be null, which `OnBuy`
        // handles.
        offer["buy_params"] = ListRef{StoreService::GetViewAdapterForProduct(product->productId)};
        offers.Add(offer);
    }
    widgetData["products"] = offers;
}

void PurchaseAttributeGroupPopulator::OnBuy(const Ref<StoreProductContentsViewAdapter>& viewAdapter) {
    // The adapter is null as long as the price of the product isn't known.
    if (!viewAdapter)
        return;
    if (viewAdapter->IsBundle())
        return void(ViewManager::Instance().PresentView(
            UIStoreService::GetProductContentsViewLayerPair(viewAdapter),
            ProductsViewPopulatorBase::BuildArgs(viewAdapter, /*fadeInBuyButton=*/false)));
    // Comes after the bundle branch, so a running purchase doesn't stop the player from opening a
    // bundle. Only `onBusyChange` below changes the flag, so taps are ignored for as long as its
    // last report was `true`.
    if (isPurchaseInProgress)
        return;
    const auto onBought = [this] {
        // A `Completion` such as `onBought` also runs if the view has been destroyed in the meantime.
        if (!IsDestroyed())
            DismissView();
    };
    UIStoreService::StartPurchase({.product = viewAdapter,
                                   .caller = &Node(),
                                   .rewardBurstOrigin = &Node(),
                                   .onBusyChange = {this, [this](bool isBusy) { isPurchaseInProgress = isBusy; }},
                                   .onBought = {this, onBought}});
}

const Registration purchaseAttributeGroupPopulator([](TypeRegistry& types) {
    types.Add<PurchaseAttributeGroupPopulator>();
});

} // namespace Pellory
