/*
 * Keeps the timers of promotions and of purchase cooldowns in step with the store's dictionaries,
 * which are keyed by hashed product id. Each manager observes its dictionaries and, on a refresh,
 * hands the timer type, the entries, a way to get their id and a validity test to
 * `UpdateTimerType`. Local and app-store promotions share one timer type but are refreshed
 * separately, each when its own dictionary changes.
 */
#include "game/store/model/catalogue/store_timers.h"

#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {
namespace {

int HashedIdOf(const Ref<AbstractProductDetails>& product) {
    return AbstractProductDetailsExtension::GetHashedProductId(*product);
}

// A null product, which is what a lookup of an unknown id gives, isn't running. A promotion
// without an end date always is.
bool IsRunning(const Ref<AbstractPromoProductDetails>& product) {
    return product && AbstractPromoProductDetailsExtension::IsPromoActive(*product);
}

} // namespace

void AbstractPromoProductTimerTrackerManager::StartObserving() {
    StoreStore& store = StoreStore::Instance();
    observations.Observe(store.localStoreProductDetailsByHashedProductIds,
                         {this, &AbstractPromoProductTimerTrackerManager::RefreshTimersForLocalProducts});
    observations.Observe(store.iapStoreProductDetailsByHashedProductIds,
                         {this, &AbstractPromoProductTimerTrackerManager::RefreshTimersForIapProducts});
}

void AbstractPromoProductTimerTrackerManager::RefreshTimers() {
    RefreshTimersForLocalProducts();
    RefreshTimersForIapProducts();
}

bool AbstractPromoProductTimerTrackerManager::IsTrackerValid(int64_t id) {
    const StoreStore& store = StoreStore::Instance();
    // One running product is enough, so an id that is missing from one dictionary can still be
    // valid through the other.
    return IsRunning(store.localStoreProductDetailsByHashedProductIds.Get(id)) ||
           IsRunning(store.iapStoreProductDetailsByHashedProductIds.Get(id));
}

void AbstractPromoProductTimerTrackerManager::RefreshTimersForLocalProducts() {
    UpdateTimerType(TimerType::ABSTRACT_PROMO_PRODUCT,
                    StoreStore::Instance().localStoreProductDetailsByHashedProductIds, HashedIdOf, IsTrackerValid);
}

void AbstractPromoProductTimerTrackerManager::RefreshTimersForIapProducts() {
    UpdateTimerType(TimerType::ABSTRACT_PROMO_PRODUCT, StoreStore::Instance().iapStoreProductDetailsByHashedProductIds,
                    HashedIdOf, IsTrackerValid);
}

void ProductPurchaseCooldownTimerTrackerManager::StartObserving() {
    Watch(StoreStore::Instance().purchasableProductsInCooldownByHashedProductIds);
}

void ProductPurchaseCooldownTimerTrackerManager::RefreshTimers() {
    const auto& cooldowns = StoreStore::Instance().purchasableProductsInCooldownByHashedProductIds;
    // An entry may stay in the dictionary after its cooldown has run out, so being present isn't
    // enough. `Contains` comes first because the id of an old timer may no longer have an entry
    // for `At` to return.
    UpdateTimerType(TimerType::PRODUCT_PURCHASE_COOLDOWN, cooldowns, &ProductInCooldown::id,
                    [&](int64_t id) { return cooldowns.Contains(id) && !cooldowns.At(id)->IsCoolDownTimerExpired(); });
}

} // namespace Pellory
