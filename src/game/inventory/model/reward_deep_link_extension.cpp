/*
 * Looks up the products that a deep link names by their ids in `StoreStore`. Both public methods
 * share `ProductsOf` and differ only in the list of ids they pass.
 */
#include "game/inventory/model/reward_deep_link_extension.h"

#include "game/inventory/records/reward_deep_link.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {
namespace {

using Products = RewardDeepLinkExtension::Products;

// Keeps the order of the ids and skips those that the shop has no details for, so the result can
// be shorter than the list.
Products ProductsOf(const std::vector<std::string>& productIds, bool onlyPurchasable) {
    Products products;
    for (const std::string& id : productIds) {
        const Ref<AppStoreProductDetails> product = StoreStore::Instance().iapProductDetails.Get(id);
        if (product && (!onlyPurchasable || AbstractPromoProductDetailsExtension::IsOnSale(*product)))
            products.push_back(product);
    }
    return products;
}

} // namespace

Products RewardDeepLinkExtension::GetProducts(const RewardDeepLink& link, bool onlyPurchasable) {
    // A link without properties names no products, which gives an empty list.
    return link.properties ? ProductsOf(link.properties->productIds, onlyPurchasable) : Products();
}

Products RewardDeepLinkExtension::GetAdditionalProducts(const RewardDeepLink& link, bool onlyPurchasable) {
    return link.properties ? ProductsOf(link.properties->additionalProductIds, onlyPurchasable) : Products();
}

} // namespace Pellory
