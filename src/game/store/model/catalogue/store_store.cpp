/*
 * Turns the server's answers into the shop's catalogue and derives its indexes, promotion lists,
 * cooldowns and spending from them. Response hooks pass each part of an answer to its own update
 * method, which either replaces the earlier records or, for the shop's layout and the
 * subscriptions, merges into them. App-store products take a longer path: they are stored first,
 * then missing prices are requested, and after that the promotion lists are rebuilt and the
 * refresh ends. Local products need no such request and rebuild the same lists directly. When a
 * locked promotion's prerequisites are met, the catalogue is fetched again.
 */
#include "game/store/model/catalogue/store_store.h"

#include "app/base_application.h"
#include "engine/frame/scheduler.h"
#include "foundation/logging/logging.h"
#include "foundation/utility/stable_hash.h"
#include "game/common/records/cost.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/records/game_state.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/promo_cooldown_expiry_notification_producer.h"
#include "game/store/model/catalogue/store_attribute_driver.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_timers.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "game/store/model/purchasing/base_iap_controller.h"
#include "game/store/model/user_subscription_extension.h"
#include "net/remote_client_configuration.h"
#include "observation/prerequisites/base_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/console.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using Promo = AbstractPromoProductDetailsExtension;
using PromoRef = Ref<AbstractPromoProductDetails>;

// The list is taken out, extended and stored again with `Put`, because a change to the vector
// alone would go past the dictionary and its observers. The callers clear the index before they
// refill it. Otherwise, each new catalogue would append its products to those of the last one.
void IndexByHeroType(const Ref<AbstractProductDetails>& product, StoreStore::ProductsByHeroType& index) {
    for (const int heroType : AbstractProductDetailsExtension::AsUnlockHeroTypeList(*product)) {
        std::vector<Ref<AbstractProductDetails>> products = index.Get(heroType);
        products.push_back(product);
        index.Put(heroType, std::move(products));
    }
}

// An empty list contains no null, so a product without costs or rewards isn't incomplete.
template <class T>
bool HasNull(const std::vector<Ref<T>>& records) {
    return std::ranges::any_of(records, [](const Ref<T>& record) { return !record; });
}

// `WithoutIncomplete` chooses between the two overloads by the product's type. Another product
// type would need its own overload that names the lists to check besides the rewards.
bool HasNullContent(const AppStoreProductDetails& product) {
    return HasNull(product.productItemList) || HasNull(product.productAppItemList);
}

bool HasNullContent(const LocalStoreProductDetails& product) {
    return HasNull(product.costs);
}

/// Leaves out products with a null among their costs or rewards, because the player couldn't see the whole price or all
/// rewards.
template <class Product>
std::vector<Ref<Product>> WithoutIncomplete(std::vector<Ref<Product>> products) {
    // The test for a null product must come first, because the other two dereference it. The list
    // is passed by value, so the caller's list keeps its incomplete products.
    const size_t incompleteCount = std::erase_if(products, [](const Ref<Product>& product) {
        return !product || HasNull(product->rewardDescriptions) || HasNullContent(*product);
    });
    if (incompleteCount > 0)
        Logging::LogWarning("Left out {0} products that have null in place of a record", incompleteCount);
    return products;
}

PromoRef GetEarliestExpiringPromo(const PromoRef& first, const PromoRef& second) {
    // For the first new promotion, `first` is still null and `second` is returned without a
    // comparison. `second` must not be null. With end dates 500 and 300, the result is the one
    // with 300.
    return first && first->promoEndDate && first->promoEndDate < second->promoEndDate ? first : second;
}

void ReplaceContents(StoreStore::PromoList& list, std::vector<PromoRef> products) {
    // The transaction joins clearing and filling into one change. Without it, observers could see
    // the list empty in between.
    const TransactionScope transaction(list);
    list.Clear();
    list.AddRange(std::move(products));
}

void ObserveClientSupportedPrerequisiteGroups(const PrerequisiteSet& set, const ObserverCallback<>& callback) {
    for (const auto& [group, rule] : set.prerequisites) {
        // Groups of a type that the client doesn't support are skipped. The others all get the
        // same callback, so one call of `RemoveObservation` with an equal observer can end them
        // together.
        if (BasePrerequisiteExtension::IsGroupTypeSupported(group))
            PrerequisiteService::ObservePrerequisiteGroup(group, callback);
    }
}

} // namespace

StoreStore::StoreStore() {
    // Changes to these members are reported together at the end of a transaction on `storeTrx`. A
    // new observable member has to be added here to take part. The cooldown dictionary is left out
    // on purpose.
    storeTrx.AddAll(isRefreshing, nativeProducts, iapProductDetails, localStoreProductDetails,
                    localStoreProductDetailsByHashedProductIds, iapStoreProductDetailsByHashedProductIds,
                    sortingCategories, storeDisplayTabs, highlightProductDetails, timedPromoProductDetails,
                    userSubscriptions, promotionsQueued, iapHeroUnlockProductDetails,
                    localStoreHeroUnlockProductDetails, iapPurchaseHistory, lifetimeSpend, timedPromoToDisplay);
    AddResponseHook("iap_products", {this, &StoreStore::UpdateIAPProductDetails});
    AddResponseHook("local_products", {this, &StoreStore::UpdateLocalStoreProductDetails});
    AddResponseHook("promos_queued", {this, &StoreStore::UpdatePromosQueued});
    AddResponseHook("sorting_categories", {this, &StoreStore::UpdateSortingCategories});
    AddResponseHook("store_display_tabs", {this, &StoreStore::UpdateStoreDisplayTabs});
    AddResponseHook("user_subscriptions", {this, &StoreStore::UpdateUserSubscriptions});
    AddResponseHook("iap_purchase_history", {this, &StoreStore::UpdateIAPPurchaseHistory});
    AddResponseHook("locked_promo_prerequisites", {this, &StoreStore::UpdateLockedPromoPrerequisites});
    AddStoreObserver<StoreAttributeDriver>(*this);
    // This manager is named after `AbstractPromoProductDetails`. It isn't abstract itself.
    TimerTrackingController::RegisterTimerTrackerManager(New<AbstractPromoProductTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<ProductPurchaseCooldownTimerTrackerManager>());
    AddStoreObserver<PromoCooldownExpiryNotificationProducer>(*this);
}

void StoreStore::OnGameStateUpdate(const GameState& gameState) {
    // A game state without subscriptions leaves the known ones untouched. Both this path and the
    // response hook end in the same method.
    if (gameState.userSubscriptions)
        UpdateUserSubscriptions(*gameState.userSubscriptions);
}

int StoreStore::HashProductId(const AbstractProductDetails& product) {
    // Timers need a number to identify their product. The endings keep a local product and an app-store product with
    // the same id apart.
    const std::string key =
        product.productId + (dynamic_cast<const LocalStoreProductDetails*>(&product) ? ".local" : ".iap");
    // A product keeps its first hash for as long as the store exists, since neither dictionary is
    // cleared with the catalogue. Timers and cooldowns that hold the number therefore stay valid
    // when the catalogue is replaced.
    if (const int* knownHash = productIdToHashedProductId.Find(key))
        return *knownHash;
    int hash = StableHash(key);
    // The hash leads to the plain id, without the ending of `key`, because other code finds the product by this id.
    const auto isTakenByOtherProduct = [&] {
        const std::string* productIdWithHash = hashedProductIdToProductId.Find(hash);
        return productIdWithHash && *productIdWithHash != product.productId;
    };
    // If the hash is 7 and 7 and 8 belong to other products, the product gets 9. After the largest
    // integer, the search goes on at the smallest. With such a collision, the number depends on
    // which product was hashed first, so it shouldn't be computed anew from the id elsewhere.
    while (isTakenByOtherProduct())
        hash = WrappingAdd(hash, 1);
    hashedProductIdToProductId.Set(hash, product.productId);
    productIdToHashedProductId.Set(key, hash);
    return hash;
}

bool StoreStore::HasActiveSubscription(const std::string& productId) const {
    const Ref<UserSubscription> subscription = userSubscriptions.Get(productId);
    return subscription && UserSubscriptionExtension::IsActive(*subscription);
}

std::optional<int64_t> StoreStore::NextSubscriptionExpiry() const {
    std::optional<int64_t> next;
    // Expired subscriptions stay in the dictionary and have to be skipped, or their past dates
    // would be the minimum. With active ones that end at 900 and 700, the result is 700. Without
    // an active one it stays null.
    for (const auto& [productId, subscription] : userSubscriptions) {
        if (UserSubscriptionExtension::IsActive(*subscription))
            next = std::min(next.value_or(INT64_MAX), subscription->expiryDate);
    }
    return next;
}

void StoreStore::UpdateIAPProductDetails(const std::optional<std::vector<Ref<AppStoreProductDetails>>>& products) {
    if (!products)
        return;
    // An empty list gets here, unlike a null one, and leaves the catalogue without app-store
    // products.
    iapProductDetails.Clear();
    iapHeroUnlockProductDetails.Clear();
    iapStoreProductDetailsByHashedProductIds.Clear();
    for (const Ref<AppStoreProductDetails>& product : WithoutIncomplete(*products)) {
        iapProductDetails.Put(product->productId, product);
        iapStoreProductDetailsByHashedProductIds.Put(HashProductId(*product), product);
        KeepAfterLeavingCatalogue(product); // For late deliveries.
        IndexByHeroType(product, iapHeroUnlockProductDetails);
    }
    seenProducts.RefreshIapPurchasableProducts(); // Finds the products that the player hasn't seen yet.
    // `StoreService::Refresh` compares this count to find out whether an answer contained the list.
    ++receivedIapListCount;
    // This comes last because it may finish the update immediately, and the promotion lists are
    // then built from the dictionaries filled above.
    RequestAppStorePrices();
}

void StoreStore::KeepAfterLeavingCatalogue(const Ref<AbstractProductDetails>& product) {
    // Products are never removed here. One that the server sends again replaces its earlier
    // record.
    allProductDetailsCache.Set(product->productId, product);
}

void StoreStore::RequestAppStorePrices() {
    const std::vector<std::string> ids = iapProductDetails.Keys();
    // One missing price is enough to request all products again, which also renews the prices
    // already known. An empty catalogue passes this test and requests nothing.
    if (std::ranges::all_of(ids, [&](const std::string& id) { return nativeProducts.Contains(id); })) {
        Logging::Log("{0}: No new products, not requesting native store info", Logging::GetLogPrefix(this));
        return FinishIapUpdate();
    }
    Logging::Log("{0}: Requesting native store IAP products ({1})", Logging::GetLogPrefix(this), ids.size());
    BaseIAPController* controller = BaseIAPController::TryInstance();
    // Without a controller or with purchases turned off, no answer will come, so the update has to
    // be finished here. Products whose prices are unknown then stay out of the promotion lists.
    if (!controller || !BaseApplication::Instance().ServerConfiguration()->IAPEnabled)
        return FinishIapUpdate();
    // The catalogue doesn't tell subscriptions from other products, so this requests all of them as consumables.
    controller->RequestProductData({.consumableIds = ids}, {this, &StoreStore::OnAppStorePrices});
}

void StoreStore::OnAppStorePrices(const std::vector<Ref<PlatformProduct>>& products) {
    // The prices may arrive after the server's answer has been handled, so this needs its own
    // transaction. It lets observers see the new prices together with the lists that depend on
    // them.
    const TransactionScope transaction(storeTrx);
    if (products.empty()) {
        Logging::LogWarning("{0}: Error requesting IAP product data", Logging::GetLogPrefix(this));
    } else {
        Logging::Log("{0}: Received {1} IAP products: {2}", Logging::GetLogPrefix(this), products.size(),
                     StoreService::GetProductIdsString(products));
    }
    // After an error, the known prices stay. The refresh must still end, because other code may wait for it.
    UpdateNativeProductInfo(products);
    FinishIapUpdate();
}

void StoreStore::UpdateNativeProductInfo(const std::vector<Ref<PlatformProduct>>& products) {
    const TransactionScope transaction(nativeProducts);
    for (const Ref<PlatformProduct>& product : products)
        nativeProducts.Put(product->definition.id, product);
}

// Each way through `RequestAppStorePrices` leads here, either directly or by the app store's
// answer. The lists are rebuilt before `EndRefresh`, so that whoever reacts to the end of the
// refresh finds them up to date.
void StoreStore::FinishIapUpdate() {
    UpdateTimedPromoProducts();
    UpdateListOfHighlightProducts();
    EndRefresh();
}

void StoreStore::EndRefresh() {
    // The waiters run later, because the rest of the server's answer may not have been handled yet.
    if (!refreshWaiters.empty())
        Scheduler::After(0, {this, &StoreStore::CompleteRefreshWaiters});
    // The flag changes now, while the waiters are only scheduled. Code that watches `isRefreshing`
    // may thus run before the completions.
    isRefreshing.SetVal(false);
}

void StoreStore::CompleteRefreshWaiters() {
    // The list is emptied before the first completion runs. One that calls `WaitForRefresh` again
    // is then added to the new list and waits for the next refresh, instead of changing the list
    // during this loop.
    for (const Completion<>& completion : std::exchange(refreshWaiters, {}))
        RunAndLogErrors(this, completion);
}

void StoreStore::UpdateLocalStoreProductDetails(
    const std::optional<std::vector<Ref<LocalStoreProductDetails>>>& products) {
    if (!products)
        return;
    localStoreProductDetails.Clear();
    localStoreProductDetailsByHashedProductIds.Clear();
    localStoreHeroUnlockProductDetails.Clear();
    localStoreProductsByCost.Clear();
    // A product with several costs is entered in `localStoreProductsByCost` once for each of them,
    // so it can be found by any of its currencies or items.
    for (const Ref<LocalStoreProductDetails>& product : WithoutIncomplete(*products)) {
        localStoreProductDetails.Put(product->productId, product);
        localStoreProductDetailsByHashedProductIds.Put(HashProductId(*product), product);
        KeepAfterLeavingCatalogue(product); // For example, `BuyProductAfterCooldownSpedup` uses the record.
        for (const Ref<Cost>& cost : product->costs)
            localStoreProductsByCost[cost->costType].Add(cost->costId, product->productId);
        IndexByHeroType(product, localStoreHeroUnlockProductDetails);
        UpdateCooldown(*product);
    }
    // Only the cooldowns of local products are stored here. The id of a cooldown is the hashed id of its product.
    auto& cooldowns = purchasableProductsInCooldownByHashedProductIds;
    // `UpdateCooldown` only handles products that are in the new list. This loop removes the
    // cooldowns of those that have left it, including products left out as incomplete.
    for (const Ref<ProductInCooldown>& cooldown : cooldowns.Values()) {
        if (!localStoreProductDetails.Contains(cooldown->productId))
            cooldowns.Remove(cooldown->id);
    }
    seenProducts.RefreshPurchasableProducts();
    UpdateTimedPromoProducts();
    UpdateListOfHighlightProducts();
}

void StoreStore::UpdateCooldown(const LocalStoreProductDetails& product) {
    auto& cooldowns = purchasableProductsInCooldownByHashedProductIds;
    const int id = HashProductId(product);
    // Leaves out products that are locked or sold out, because the end of the cooldown alone doesn't make them
    // available.
    const bool isInCooldown =
        !Promo::IsCooldownExpired(product) && LocalStoreProductDetailsExtension::IsAvailable(product);
    if (!isInCooldown) {
        cooldowns.Remove(id);
    } else if (const Ref<ProductInCooldown> existing = cooldowns.Get(id)) {
        // The existing object is changed rather than replaced, so code that holds a reference to
        // it sees the new dates too.
        existing->UpdateProductInCooldown(product.promoPurchaseCooldownStartDate, product.promoPurchaseCooldownEndDate);
        // Notifies the observers, although the dictionary already contains this object.
        cooldowns.Put(id, existing, /*forceDiff=*/true);
    } else {
        cooldowns.Put(id, New<ProductInCooldown>(product));
    }
}

// Both promotion lists start from this one. An app-store product is missing from them until its
// price is known, which is why they are rebuilt after the prices arrive.
std::vector<PromoRef> StoreStore::SellableProducts() const {
    std::vector<PromoRef> products;
    for (const auto& [id, product] : localStoreProductDetails)
        products.push_back(product);
    for (const auto& [id, product] : iapProductDetails) {
        const bool isPriceKnown = nativeProducts.Contains(id);
        if (isPriceKnown)
            products.push_back(product);
    }
    return products;
}

void StoreStore::UpdateTimedPromoProducts() {
    std::vector<PromoRef> promos = SellableProducts();
    std::erase_if(promos, [](const PromoRef& product) { return !Promo::IsTimedPromo(*product); });
    PromoRef earliestNew;
    for (const PromoRef& promo : promos) {
        // The check also records the promotion as known, so it has to run for every one of them,
        // not just until a new one is found. A promotion that still lacks its price isn't in
        // `promos` and therefore counts as new only once the price is there.
        const bool isNew = SeenProducts::CheckNewTimedPromoAndAdd(promo->productId);
        if (isNew)
            earliestNew = GetEarliestExpiringPromo(earliestNew, promo);
    }
    // Promotions without an end date go last. End dates of 300, none and 100 become 100, 300 and
    // none.
    SortBy(promos, [](const PromoRef& promo) { return promo->promoEndDate.value_or(INT64_MAX); });
    // The list is replaced before `timedPromoToDisplay` changes, so it already contains the
    // promotion that opens. If nothing is new, the earlier value of `timedPromoToDisplay` stays.
    ReplaceContents(timedPromoProductDetails, std::move(promos));
    // If several timed promotions are new now, at most one of them opens by itself.
    if (earliestNew)
        timedPromoToDisplay.SetVal(earliestNew);
}

// Must run again whenever the local products, the app-store products or the prices change, because
// the list holds a selection made at that time and doesn't follow the dictionaries by itself.
void StoreStore::UpdateListOfHighlightProducts() {
    std::vector<PromoRef> highlights = SellableProducts();
    std::erase_if(highlights, [](const PromoRef& product) { return !Promo::IsHighlight(*product); });
    SortBy(highlights, &AbstractPromoProductDetails::highlightSortOrder);
    ReplaceContents(highlightProductDetails, std::move(highlights));
}

// Nothing is cleared here or in `UpdateStoreDisplayTabs`. An answer with some of the records
// replaces just these and keeps the others.
void StoreStore::UpdateSortingCategories(const std::vector<Ref<StoreSortingCategory>>& categories) {
    for (const Ref<StoreSortingCategory>& category : categories) {
        if (category)
            sortingCategories.Put(category->sortingCategory, category);
    }
}

void StoreStore::UpdateStoreDisplayTabs(const std::vector<Ref<StoreDisplayTab>>& tabs) {
    for (const Ref<StoreDisplayTab>& tab : tabs) {
        if (tab)
            storeDisplayTabs.Put(tab->displayTab, tab);
    }
}

void StoreStore::UpdateUserSubscriptions(const Dictionary<std::string, Ref<UserSubscription>>& subscriptions) {
    // The entry is stored under the subscription's own product id, not under the key it was sent
    // with, because `HasActiveSubscription` looks it up by product id. Subscriptions missing from
    // the answer are kept.
    for (const auto& [key, subscription] : subscriptions) {
        if (subscription)
            userSubscriptions.Put(subscription->productId, subscription);
    }
}

void StoreStore::UpdateIAPPurchaseHistory(const std::optional<std::vector<Ref<IAPPurchaseCountDetails>>>& history) {
    if (!history)
        return;
    iapPurchaseHistory.Clear();
    // The sum starts at zero for each history, because the server sends the whole history and not
    // just new purchases. Three purchases at 499 and one at 999 give 1497 + 999 = 2496.
    int spend = 0;
    for (const Ref<IAPPurchaseCountDetails>& record : *history) {
        if (!record)
            continue;
        iapPurchaseHistory.Put(record->productId, record);
        // The server may send any numbers, and an overflow of normal integers would be undefined.
        spend = WrappingAdd(spend, WrappingMultiply(record->purchaseCount, record->price));
    }
    // Set once after the loop, so observers don't get partial sums.
    lifetimeSpend.SetVal(spend);
}

void StoreStore::UpdateLockedPromoPrerequisites(const std::vector<Ref<PrerequisiteSet>>& sets) {
    const ObserverCallback<> observer{this, &StoreStore::OnPrerequisiteSetUpdate};
    // Ends the observation of the earlier sets. It had an equal observer, with the same object and method.
    PrerequisiteService::RemoveObservation(observer);
    // The sets are kept because the observer gets no arguments. `OnPrerequisiteSetUpdate` can't
    // tell which group has changed and checks all of them again.
    lockedPromoPrerequisites = sets;
    for (const Ref<PrerequisiteSet>& set : sets) {
        if (set)
            ObserveClientSupportedPrerequisiteGroups(*set, observer);
    }
}

void StoreStore::OnPrerequisiteSetUpdate() {
    // A null set counts as met. Without any sets, the test below is false and nothing is fetched.
    const auto isMet = [](const Ref<PrerequisiteSet>& set) { return !set || set->AreMet(); };
    // A promotion may begin now that the catalogue lacks, or one may end that it still contains. So fetch it again.
    if (std::ranges::any_of(lockedPromoPrerequisites, isMet))
        StoreService::Refresh();
}

} // namespace Pellory
