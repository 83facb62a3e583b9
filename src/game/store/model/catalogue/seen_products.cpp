#include "game/store/model/catalogue/seen_products.h"

#include "app/storage/base_user_key_value_storage.h"
#include "game/core/stores/time_sync_store.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "runtime/console.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using Product = AbstractProductDetailsExtension;
using Local = LocalStoreProductDetailsExtension;

constexpr std::string_view LAST_SEEN_KEY = "last_seen";
constexpr std::string_view LAST_SEEN_PURCHASABLE_KEY = "last_seen_purchasable";
constexpr std::string_view TIMED_PROMOS_SEEN_KEY = "timed_promos_seen";

StoreStore& Shop() {
    return StoreStore::Instance();
}

double Now() {
    return TimeSyncStore::Instance().CurrentServerTimestamp();
}

/// Reads a dictionary from the storage. If it is damaged, logs the error and returns an empty dictionary.
template <class V>
Dictionary<std::string, V> ReadMap(const BaseUserKeyValueStorage& storage, std::string_view key) {
    Dictionary<std::string, V> stored;
    RunAndLogErrors(/*context=*/nullptr, [&] { stored = storage.GetDict<std::string, V>(key, {}); });
    return stored;
}

/// Updates `unviewedIds`, which contains the ids of the products that are marked as new. Without `productIds`, checks
/// the whole catalogue.
template <class Catalogue, class IsNew>
void RefreshUnviewed(ObservableHashSet<std::string>& unviewedIds, const Catalogue& catalogue,
                     const std::optional<std::vector<std::string>>& productIds, IsNew isNew) {
    const TransactionScope transaction(unviewedIds);
    for (const std::string& id : unviewedIds.ToVector()) {
        if (!catalogue.Contains(id))
            unviewedIds.Remove(id);
    }
    for (const std::string& id : productIds ? *productIds : catalogue.Keys()) {
        const auto product = catalogue.Get(id);
        if (product && Product::IsBadgeableProduct(*product, Now()) && isNew(*product))
            unviewedIds.Add(id);
        else
            unviewedIds.Remove(id);
    }
}

} // namespace

bool SeenProducts::CheckNewTimedPromoAndAdd(const std::string& productId) {
    BaseUserKeyValueStorage* storage = BaseUserKeyValueStorage::TryInstance();
    if (!storage)
        return false;
    auto seenPromoIds = ReadMap<std::string>(*storage, TIMED_PROMOS_SEEN_KEY);
    // The stored dictionary serves as a set, so each id is also its own value.
    const bool isNew = seenPromoIds.TryAdd(productId, productId);
    if (!isNew)
        return false;
    storage->SetDict(TIMED_PROMOS_SEEN_KEY, seenPromoIds);
    return true;
}

void SeenProducts::FetchLastSeenDatesIfNecessary() {
    const BaseUserKeyValueStorage* storage = BaseUserKeyValueStorage::TryInstance();
    if (!storage || std::exchange(hasFetchedLastSeenDates, true))
        return;
    lastSeenProductDates = ReadMap<int64_t>(*storage, LAST_SEEN_KEY);
    lastSeenPurchasableProductDates = ReadMap<int64_t>(*storage, LAST_SEEN_PURCHASABLE_KEY);
}

// Does nothing if `saveNow` is false. So callers can set many dates, and save them only once.
void SeenProducts::FlushLastSeenDatesIfNecessary(bool saveNow) {
    BaseUserKeyValueStorage* storage = BaseUserKeyValueStorage::TryInstance();
    if (!saveNow || !storage)
        return;
    // If the stored dates haven't been fetched yet, fetches them first, because the next lines replace them.
    FetchLastSeenDatesIfNecessary();
    storage->SetDict(LAST_SEEN_KEY, lastSeenProductDates);
    storage->SetDict(LAST_SEEN_PURCHASABLE_KEY, lastSeenPurchasableProductDates);
}

int64_t SeenProducts::GetLastSeenDate(const std::string& productId) {
    FetchLastSeenDatesIfNecessary();
    return lastSeenProductDates.Get(productId, DEFAULT_LAST_SEEN_DATE);
}

int64_t SeenProducts::GetLastSeenPurchasableDate(const std::string& productId) {
    FetchLastSeenDatesIfNecessary();
    return lastSeenPurchasableProductDates.Get(productId, DEFAULT_LAST_SEEN_DATE);
}

void SeenProducts::SetLastSeenDate(const std::string& productId, int64_t timestamp, bool saveNow) {
    FetchLastSeenDatesIfNecessary();
    lastSeenProductDates.Set(productId, timestamp);
    // If the player has only seen the product while they couldn't buy it, it counts as new again once they can. So also
    // remember when they last saw it while they could buy it.
    const Ref<LocalStoreProductDetails> local = Shop().localStoreProductDetails.Get(productId);
    if (local && Local::IsPurchasable(*local))
        lastSeenPurchasableProductDates.Set(productId, timestamp);
    // Saves nothing if `saveNow` is false.
    FlushLastSeenDatesIfNecessary(saveNow);
}

void SeenProducts::SetLastSeenDatesForTab(int tab, int64_t timestamp, bool saveNow) {
    for (const auto* idsByTab :
         {&StoreService::IapProductIdsByDisplayTab(), &StoreService::LocalProductIdsByDisplayTab()}) {
        for (const std::string& id : idsByTab->Get(tab))
            SetLastSeenDate(id, timestamp);
    }
    // Saves nothing if `saveNow` is false.
    FlushLastSeenDatesIfNecessary(saveNow);
}

void SeenProducts::SetLastSeenDatesForAll(int64_t timestamp, bool saveNow) {
    for (const std::vector<std::string>& ids :
         {Shop().iapProductDetails.Keys(), Shop().localStoreProductDetails.Keys()}) {
        for (const std::string& id : ids)
            SetLastSeenDate(id, timestamp);
    }
    // Saves nothing if `saveNow` is false.
    FlushLastSeenDatesIfNecessary(saveNow);
}

void SeenProducts::TrimLastSeenDict() {
    FetchLastSeenDatesIfNecessary();
    const auto isGone = [](const std::string& id, int64_t) {
        return !Shop().iapProductDetails.Contains(id) && !Shop().localStoreProductDetails.Contains(id);
    };
    // Without the catalogue, all products would seem to be gone.
    if (Shop().hasCatalogue) {
        lastSeenProductDates.RemoveWhere(isGone);
        lastSeenPurchasableProductDates.RemoveWhere(isGone);
    }
    // Save even if nothing was removed, because the caller may have changed dates without saving them.
    FlushLastSeenDatesIfNecessary(/*saveNow=*/true);
}

// Updates which local products are marked as new, including those that the player can't buy yet. Without `productIds`,
// updates all of them.
void SeenProducts::RefreshPurchasableProducts(const std::optional<std::vector<std::string>>& productIds) {
    const auto isNew = [&](const LocalStoreProductDetails& product) {
        // A promotion only counts as seen if the player has seen it since its start.
        if (!Product::Seen(product, GetLastSeenDate(product.productId)))
            return true;
        // A product that the player has only seen while they couldn't buy it is new again once they can. A free one
        // counts as new as long as the player can collect it.
        return Local::IsPurchasable(product) &&
               (Local::IsFree(product) || !Product::Seen(product, GetLastSeenPurchasableDate(product.productId)));
    };
    RefreshUnviewed(unviewedPurchasableProducts, Shop().localStoreProductDetails, productIds, isNew);
}

// Updates which local products are marked as new, but only those with a cost of this type and one of these ids.
void SeenProducts::RefreshPurchasableProducts(RewardType costType, const std::vector<int>& costIds) {
    HashSet<std::string> productIds;
    if (const MultiMap<int, std::string>* byCostId = Shop().localStoreProductsByCost.Find(costType)) {
        for (const int costId : costIds)
            productIds.AddAll(byCostId->Get(costId));
    }
    RefreshPurchasableProducts(productIds.ToVector());
}

void SeenProducts::RefreshIapPurchasableProducts(const std::optional<std::vector<std::string>>& productIds) {
    const auto isNew = [&](const AppStoreProductDetails& product) {
        return !Product::Seen(product, GetLastSeenDate(product.productId));
    };
    RefreshUnviewed(unviewedIapPurchasableProducts, Shop().iapProductDetails, productIds, isNew);
}

void SeenProducts::MarkAllPurchasableProductsAsViewed() {
    unviewedPurchasableProducts.Clear();
    unviewedIapPurchasableProducts.Clear();
    SetLastSeenDatesForAll(SaturatingCast<int64_t>(Now()));
}

void SeenProducts::MarkPurchasableProductAsViewed(const std::string& productId) {
    unviewedPurchasableProducts.Remove(productId);
    unviewedIapPurchasableProducts.Remove(productId);
    SetLastSeenDate(productId, SaturatingCast<int64_t>(Now()));
}

} // namespace Pellory
