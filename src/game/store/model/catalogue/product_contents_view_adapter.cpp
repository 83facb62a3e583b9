/*
 * Fills in the getters of the adapters by reading the wrapped product record or the store listing.
 * The two kinds treat a product of the wrong type differently: the app-store adapter relies on
 * having the right type, while the local one checks for it and falls back to empty values.
 */
#include "game/store/model/catalogue/product_contents_view_adapter.h"

#include "game/store/model/app_store_product_details_extension.h"
#include "game/store/model/local_store_product_details_extension.h"

namespace Pellory {

std::vector<Ref<Cost>> StoreProductContentsViewAdapter::GetLocalStoreProductCosts() const {
    return {};
}

// The parameters have the same names as the members. Inside the parentheses, each name means the
// parameter, so the moved value is the argument.
IAPProductContentsViewAdapter::IAPProductContentsViewAdapter(Ref<AbstractProductDetails> product,
                                                             Ref<PlatformProduct> productListing,
                                                             std::string overrideTitle, bool showFooter)
    : StoreProductContentsViewAdapter(std::move(product)), productListing(std::move(productListing)),
      overrideTitle(std::move(overrideTitle)), showFooter(showFooter) {}

// Both the listing and its price may be null, and the text is empty in either case.
std::string IAPProductContentsViewAdapter::GetIAPPrice() const {
    return productListing && productListing->price ? productListing->price->text : "";
}

bool IAPProductContentsViewAdapter::IsBundle() const {
    return AppStoreProductDetailsExtension::IsBundle(*productDetails.Cast<AppStoreProductDetails>());
}

int64_t IAPProductContentsViewAdapter::GetRewardAmount(const Reward& reward) const {
    return AppStoreProductDetailsExtension::GetMatchingRewardAmount(*productDetails.Cast<AppStoreProductDetails>(),
                                                                    reward);
}

std::vector<Ref<Cost>> LocalStoreProductContentsViewAdapter::GetLocalStoreProductCosts() const {
    return Local() ? Local()->costs : std::vector<Ref<Cost>>();
}

Ref<PrerequisiteSet> LocalStoreProductContentsViewAdapter::GetRequirements() const {
    return Local() ? Local()->purchaseRequirements : nullptr;
}

std::string LocalStoreProductContentsViewAdapter::GetUnmetRequirementMessage() const {
    return Local() ? Local()->unmetRequirementMessage : "";
}

// A product that isn't local gives 0 here, whatever the reward is.
int64_t LocalStoreProductContentsViewAdapter::GetRewardAmount(const Reward& reward) const {
    return Local() ? LocalStoreProductDetailsExtension::GetMatchingRewardAmount(*Local(), reward) : 0;
}

} // namespace Pellory
