#include "game/store/ui/product_widget_data_factory.h"

#include "game/common/ui/rewards/cost_list_widget_data_factory.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/store_service.h"

namespace Pellory {

void ProductWidgetDataFactory::PopulateProductDetails(const ValueDictionary& data,
                                                      const AbstractProductDetails& product) {
    for (const auto& [key, value] : product.style)
        data[key] = value;
    PopulateBasicInfo(data, product, StoreService::GetViewAdapterForProduct(product.productId));
    // TODO(ProductWidgetDataFactory): the corner badge, the savings, the purchase limit, the timers and the VIP state.
}

void ProductWidgetDataFactory::PopulateBasicInfo(const ValueDictionary& data, const AbstractProductDetails& product,
                                                 const Ref<StoreProductContentsViewAdapter>& viewAdapter) {
    const auto fullscreenImage = product.style.Get("fullscreen_background").As<std::optional<std::string>>();
    const bool isIap = viewAdapter && viewAdapter->GetPurchaseMode() == PurchaseMode::IAP;
    const auto price = isIap ? std::optional(viewAdapter->GetIAPPrice()) : std::nullopt;
    const auto costs = viewAdapter && !isIap ? std::optional(viewAdapter->GetLocalStoreProductCosts()) : std::nullopt;
    data["name_text"] = viewAdapter ? Value(viewAdapter->GetProductName()) : Value();
    data["description_text"] = product.productDescription;
    data["has_fullscreen_background"] = fullscreenImage && !fullscreenImage->empty();
    data["fullscreen_image_address"] = fullscreenImage;
    data["has_background"] = !product.backgroundAsset.empty();
    data["background_address"] = product.backgroundAsset;
    data["has_image"] = !product.titleAsset.empty();
    data["image_address"] = product.titleAsset;
    data["is_iap"] = isIap;
    data["price_text"] = price;
    data["is_bundle_product"] = viewAdapter ? Value(viewAdapter->IsBundle()) : Value();
    data["costs"] = CostListWidgetDataFactory::PopulateCostListWidget(costs, 1, price);
}

} // namespace Pellory
