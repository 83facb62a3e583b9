#include "game/store/model/catalogue/store_service.h"

#include "foundation/collections/versioned_lazy.h"
#include "foundation/localization/localization_service.h"
#include "foundation/logging/logging.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/store_api.h"
#include "game/store/model/catalogue/store_menu_cell_style.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "runtime/number_format.h"
#include "runtime/numeric.h"
#include "runtime/regex.h"
#include "runtime/text.h"

#include <algorithm>

namespace Pellory {
namespace {

using Promo = AbstractPromoProductDetailsExtension;
using ProductIdsByTab = StoreService::ProductIdsByTab;

StoreStore& Store() {
    return StoreStore::Instance();
}

uint32_t CategoriesVersion() {
    return Store().sortingCategories.TransactionCount();
}

MultiMap<int, int> GenerateSortingCategoriesByTab() {
    MultiMap<int, int> byTab;
    for (const auto& [id, category] : Store().sortingCategories)
        byTab.Add(category->displayTab, id);
    return byTab;
}

/// Returns a cached index of the catalogue. It is generated again after a change to the catalogue or to the categories,
/// because the category of a product says on which tab the product is.
template <class Catalogue>
VersionedLazy<ProductIdsByTab> LazyProductIdsByTab(Catalogue StoreStore::* catalogue) {
    // Both numbers only grow, so their sum changes with each of them.
    const auto version = [=] { return (Store().*catalogue).TransactionCount() + CategoriesVersion(); };
    const auto generate = [=] {
        ProductIdsByTab byTab;
        for (const auto& [id, product] : Store().*catalogue) {
            if (const std::optional<int> tab = Promo::GetDisplayTab(*product))
                byTab.Add(*tab, id);
        }
        return byTab;
    };
    return {version, generate};
}

VersionedLazy<MultiMap<int, int>> sortingCategoriesByTab(CategoriesVersion, GenerateSortingCategoriesByTab);
VersionedLazy<ProductIdsByTab> iapProductIdsByDisplayTab = LazyProductIdsByTab(&StoreStore::iapProductDetails);
VersionedLazy<ProductIdsByTab> localProductIdsByDisplayTab = LazyProductIdsByTab(&StoreStore::localStoreProductDetails);

/// The currency of the price from which `priceFormat` was inferred.
std::optional<std::string> currencyCode;
NumberFormat priceFormat;

const ResetOnRestart resetCaches([] {
    sortingCategoriesByTab.Clear();
    iapProductIdsByDisplayTab.Clear();
    localProductIdsByDisplayTab.Clear();
    currencyCode.reset();
});

} // namespace

Dictionary<StoreSortingCategory::CategoryType, SortingCategoryTypeStyle> StoreService::categoryTypeStyleMap;

void StoreService::Refresh(Completion<> completion) {
    if (Store().isRefreshing)
        return Store().WaitForRefresh(std::move(completion));
    Store().isRefreshing.SetVal(true);
    const auto onSuccess = [completion, listsBefore = Store().ReceivedIapListCount()](const Ref<GetProductsPacket>&) {
        Store().hasCatalogue = true;
        // The hooks have already handled the answer. If it contained a list of app-store products, `StoreStore` ends
        // the refresh, but may first have to wait for their prices.
        const bool containedIapList = Store().ReceivedIapListCount() != listsBefore;
        if (!containedIapList)
            Store().EndRefresh();
        completion();
    };
    const auto onFailure = [completion](const Value&, const std::string&) {
        Store().EndRefresh();
        completion();
    };
    // The client uses the Android version of the calls on every platform.
    AndroidStoreAPI::GetProducts(onSuccess, onFailure, /*retry=*/true);
}

bool StoreService::IsStoreAvailable() {
    return ConfigStore::Instance().StoreEnabled();
}

bool StoreService::PromotionsQueued() {
    return Store().promotionsQueued;
}

bool StoreService::IAPPromotionsReceived() {
    return std::ranges::any_of(Store().iapProductDetails.Values(),
                               [](const Ref<AppStoreProductDetails>& product) { return Promo::IsPromo(*product); });
}

Ref<StoreProductContentsViewAdapter> StoreService::GetViewAdapterForProduct(const std::string& productId) {
    if (const Ref<LocalStoreProductDetails> local = Store().localStoreProductDetails.Get(productId))
        return New<LocalStoreProductContentsViewAdapter>(local);
    if (const Ref<AppStoreProductDetails> iap = Store().iapProductDetails.Get(productId)) {
        const Ref<PlatformProduct> listing = Store().nativeProducts.Get(productId);
        return listing ? New<IAPProductContentsViewAdapter>(iap, listing) : nullptr;
    }
    Logging::Log("Product {0} does not have its associated static data.", productId);
    return nullptr;
}

Ref<AbstractProductDetails> StoreService::GetProductDetailsFromProductCooldownId(int64_t inCooldownProductId) {
    const std::string* productId = Store().hashedProductIdToProductId.Find(static_cast<int>(inCooldownProductId));
    return productId ? Store().allProductDetailsCache.Get(*productId) : nullptr;
}

bool StoreService::WillTimedProductBeBadged(const ProductInCooldown& product) {
    const Ref<LocalStoreProductDetails> local = Store().localStoreProductDetails.Get(product.productId);
    return local && Promo::IsInCooldown(*local) && LocalStoreProductDetailsExtension::IsFree(*local);
}

std::string StoreService::GetPriceMultiple(const IAPProductContentsViewAdapter& viewAdapter, double multiplier) {
    // Splits a price such as "$ 1,234.50" into the text before the number, the number, and the text after it. The
    // number begins and ends with a digit, so a space beside the currency isn't part of it. `\s` also matches no-break
    // spaces.
    static const Regex formattedPriceRegex(R"((\D*)(\d(?:[\d',.\s]*\d)?)(\D*))");
    const std::optional<RegexMatch> match = formattedPriceRegex.Match(viewAdapter.GetIAPPrice());
    if (!match)
        return {};
    const ProductPrice& price = *viewAdapter.productListing->price;
    // Infer the format again only if the currency has changed.
    if (currencyCode != price.currencyCode) {
        currencyCode = price.currencyCode;
        priceFormat = LocalizationService::ParseNumberFormat(match->Group(2), static_cast<float>(price.amount));
    }
    return match->Group(1) + FormatNumber(price.amount * multiplier, "N", priceFormat) + match->Group(3);
}

std::string StoreService::GetProductIdsString(const std::vector<Ref<PlatformProduct>>& products) {
    std::vector<std::string> ids;
    for (const Ref<PlatformProduct>& product : products)
        ids.push_back(product->definition.id);
    return Join(ids, ",");
}

const MultiMap<int, int>& StoreService::SortingCategoriesByTab() {
    return sortingCategoriesByTab.GetValue();
}

const ProductIdsByTab& StoreService::IapProductIdsByDisplayTab() {
    return iapProductIdsByDisplayTab.GetValue();
}

const ProductIdsByTab& StoreService::LocalProductIdsByDisplayTab() {
    return localProductIdsByDisplayTab.GetValue();
}

int StoreService::GetTabContainingProduct(const std::string& productId) {
    for (const ProductIdsByTab* byTab : {&IapProductIdsByDisplayTab(), &LocalProductIdsByDisplayTab()}) {
        for (const auto& [tab, productIds] : *byTab) {
            if (productIds.Contains(productId))
                return tab;
        }
    }
    return -1;
}

Ref<StoreSortingCategory> StoreService::GetCategoryInfo(int sortingCategory) {
    return Store().sortingCategories.Get(sortingCategory);
}

SortingCategoryTypeStyle
StoreService::GetCategoryTypeStyle(const Ref<StoreSortingCategory>& categoryInfo,
                                   std::optional<StoreSortingCategory::CategoryType> overrideCategoryType) {
    constexpr auto basic = StoreSortingCategory::CategoryType::BASIC;
    const auto type = overrideCategoryType.value_or(categoryInfo ? categoryInfo->categoryType : basic);
    return categoryTypeStyleMap.Get(type, categoryTypeStyleMap.Get(basic));
}

void StoreService::ClearBadges(int displayTab) {
    Store().seenProducts.SetLastSeenDatesForTab(displayTab,
                                                FloorToInt(TimeSyncStore::Instance().CurrentServerTimestamp()));
    Store().seenProducts.RefreshPurchasableProducts();
    Store().seenProducts.RefreshIapPurchasableProducts();
}

} // namespace Pellory
