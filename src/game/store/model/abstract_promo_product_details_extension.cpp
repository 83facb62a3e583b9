/*
 * Works out the state of a promotion straight from its record: its kind, highlight, dates,
 * cooldown and remaining amount. Nothing is cached here, so the answers that depend on time can
 * change between two calls. Missing optional values count in favour of the player: without an end
 * date the promotion never ends, and without a limit it never sells out. The cooldown can be read
 * from two places, the record or `StoreStore`, and the two can disagree.
 */
#include "game/store/model/abstract_promo_product_details_extension.h"

#include "game/core/stores/time_sync_store.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using Promo = AbstractPromoProductDetailsExtension;
using HighlightType = AbstractPromoProductDetails::HighlightType;
using ProductType = AbstractProductDetails::StoreProductType;

double Now() {
    return TimeSyncStore::Instance().CurrentServerTimestamp();
}

std::optional<DateTime> ToDateTime(std::optional<int64_t> timestamp) {
    return timestamp ? std::optional(DateTime::FromUnixSeconds(*timestamp)) : std::nullopt;
}

} // namespace

bool Promo::IsBasic(const Product& product) {
    return product.productType == ProductType::BASIC;
}

bool Promo::IsPromo(const Product& product) {
    return product.productType == ProductType::PROMO || product.productType == ProductType::PROMO_MARKET;
}

bool Promo::IsHighlight(const Product& product) {
    return product.highlightType != HighlightType::NONE && !IsTimedPromo(product);
}

bool Promo::IsTimedPromo(const Product& product) {
    return product.highlightType == HighlightType::ON_PREREQUISITE_MET;
}

bool Promo::CanHighlightOnViewOrAvailable(const Product& product) {
    return product.highlightType == HighlightType::ON_VIEWABLE_AND_ON_AVAILABLE && HasCooldown(product);
}

bool Promo::IsCooldownExpired(const Product& product) {
    // A missing end date counts as 0, so the result is far below zero and the cooldown counts as
    // expired. With an end at 1000, 0.5 is left at 999.5, which is expired too.
    const double secondsLeft = product.promoPurchaseCooldownEndDate.value_or(0) - Now();
    return secondsLeft < 1;
}

bool Promo::IsInCooldown(const Product& product) {
    StoreStore& store = StoreStore::Instance();
    const auto cooldown = store.purchasableProductsInCooldownByHashedProductIds.Get(store.HashProductId(product));
    return cooldown && !cooldown->IsCoolDownTimerExpired();
}

std::optional<DateTime> Promo::GetPromoStartDateTime(const Product& product) {
    return ToDateTime(product.promoStartDate);
}

std::optional<DateTime> Promo::GetPromoEndDateTime(const Product& product) {
    return ToDateTime(product.promoEndDate);
}

bool Promo::IsPromoActive(const Product& product) {
    // The end date itself is excluded: a promotion that ends at 1000 is over at exactly 1000.
    return !product.promoEndDate || Now() < *product.promoEndDate;
}

std::optional<int> Promo::AvailableAmount(const Product& product) {
    if (!product.promoMaxPurchaseCount)
        return std::nullopt;
    const int64_t limit = *product.promoMaxPurchaseCount;
    // A limit of 5 with 7 purchases gives -2, which is raised to 0, because `IsMaxAmountPurchased`
    // compares with exactly 0.
    return std::max(0, SaturatingCast<int>(limit - product.promoPurchaseCount.value_or(0)));
}

std::optional<int> Promo::GetDisplayTab(const Product& product) {
    const Ref<StoreSortingCategory> category = StoreService::GetCategoryInfo(product.sortingCategory);
    return category ? std::optional(category->displayTab) : std::nullopt;
}

} // namespace Pellory
