/*
 * Records when the player last saw a product and derives from that two observable sets with the
 * ids of products that count as new. The dates live in two dictionaries that are loaded from the
 * player's storage on first use, so code that reads or changes them fetches first. A flush with
 * `write` set saves both dictionaries. The sets don't follow the dates by themselves: a refresh
 * recomputes them, while the mark-as-viewed methods take ids out directly and then move the dates
 * forward. Timed promotions are remembered separately, under their own storage key.
 */
#include "app/storage/base_user_key_value_storage.h"
#include "game/core/stores/time_sync_store.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "runtime/console.h"
#include "runtime/numeric.h"

// What the player has seen of the store, and which products are therefore marked as new.

namespace Pellory {
namespace {

using Product = AbstractProductDetailsExtension;
using Local = LocalStoreProductDetailsExtension;

double Now() {
    return TimeSyncStore::Instance().CurrentServerTimestamp();
}

/// A damaged one is logged and reads as empty.
template <class V>
Dictionary<std::string, V> ReadMap(const BaseUserKeyValueStorage& storage, std::string_view key) {
    Dictionary<std::string, V> stored;
    RunLogged(nullptr, [&] { stored = storage.GetDict<std::string, V>(key, {}); });
    return stored;
}

// First drops marks whose product has left the catalogue, then decides again for each requested
// id. Without `productIds` that means the whole catalogue; an empty list means that only the first
// step has an effect.
template <class Catalogue, class IsNew>
void RefreshMarks(ObservableHashSet<std::string>& marks, const Catalogue& catalogue,
                  const std::optional<std::vector<std::string>>& productIds, IsNew isNew) {
    const TransactionScope transaction(marks);
    // Walks a copy of the ids, because the loop removes entries from the set itself.
    for (const std::string& id : marks.ToVector()) {
        if (!catalogue.Contains(id))
            marks.Remove(id);
    }
    for (const std::string& id : productIds ? *productIds : catalogue.Keys()) {
        const auto product = catalogue.Get(id);
        // An id that the catalogue doesn't know gives a null product and ends in the branch that
        // removes the mark.
        if (product && Product::IsBadgeableProduct(*product, Now()) && isNew(*product))
            marks.Add(id);
        else
            marks.Remove(id);
    }
}

} // namespace

// Returns true only the first time a product id is passed for this player, because the id is saved
// at once. Without storage it returns false, so nothing is then reported as new.
bool StoreStore::CheckNewTimedPromoAndAdd(const std::string& productId) {
    if (!persistentKeyValueStorage)
        return false;
    auto seen = ReadMap<std::string>(*persistentKeyValueStorage, TIMED_PROMOS_SEEN_KEY);
    if (!seen.TryAdd(productId, productId))
        return false;
    persistentKeyValueStorage->SetDict(TIMED_PROMOS_SEEN_KEY, seen);
    return true;
}

void StoreStore::FetchLastSeenDatesIfNecessary() {
    // Storage is tested before the flag is set, so a call made too early doesn't use up the one
    // load; a later call tries again.
    if (!persistentKeyValueStorage || std::exchange(hasFetchedLastSeenDates, true))
        return;
    lastSeenProductDates = ReadMap<int>(*persistentKeyValueStorage, LAST_SEEN_KEY);
    lastSeenPurchasableProductDates = ReadMap<int>(*persistentKeyValueStorage, LAST_SEEN_PURCHASABLE_KEY);
}

void StoreStore::FlushLastSeenDatesIfNecessary(bool write) {
    // Loads even when nothing is to be written. Otherwise a first call with `write` would replace
    // the saved dates with empty dictionaries.
    FetchLastSeenDatesIfNecessary();
    if (!write || !persistentKeyValueStorage)
        return;
    persistentKeyValueStorage->SetDict(LAST_SEEN_KEY, lastSeenProductDates);
    persistentKeyValueStorage->SetDict(LAST_SEEN_PURCHASABLE_KEY, lastSeenPurchasableProductDates);
}

int StoreStore::GetLastSeenDate(const std::string& productId) {
    FetchLastSeenDatesIfNecessary();
    return lastSeenProductDates.Get(productId, DEFAULT_LAST_SEEN_DATE);
}

int StoreStore::GetLastSeenPurchasableDate(const std::string& productId) {
    FetchLastSeenDatesIfNecessary();
    return lastSeenPurchasableProductDates.Get(productId, DEFAULT_LAST_SEEN_DATE);
}

void StoreStore::SetLastSeenDate(const std::string& productId, int timestamp, bool write) {
    FetchLastSeenDatesIfNecessary();
    lastSeenProductDates.Set(productId, timestamp);
    const Ref<LocalStoreProductDetails> local = localStoreProductDetails.Get(productId);
    // The second date moves only while the product can be bought. A product seen while it was too
    // expensive can therefore become new again once the player can afford it.
    if (local && Local::IsPurchasable(*local))
        lastSeenPurchasableProductDates.Set(productId, timestamp);
    FlushLastSeenDatesIfNecessary(write);
}

void StoreStore::SetLastSeenDatesForTab(int tab, int timestamp, bool write) {
    for (const auto* idsByTab :
         {&StoreService::IapProductIdsByDisplayTab(), &StoreService::LocalProductIdsByDisplayTab()}) {
        for (const std::string& id : idsByTab->Get(tab))
            SetLastSeenDate(id, timestamp);
    }
    FlushLastSeenDatesIfNecessary(write);
}

void StoreStore::SetLastSeenDatesForAll(int timestamp, bool write) {
    for (const std::vector<std::string>& ids : {iapProductDetails.Keys(), localStoreProductDetails.Keys()}) {
        for (const std::string& id : ids)
            SetLastSeenDate(id, timestamp);
    }
    FlushLastSeenDatesIfNecessary(write);
}

// Forgets products that are in neither catalogue, and saves the result. Call it only when both
// catalogues are filled, since an empty pair would erase all the dates.
void StoreStore::TrimLastSeenDict() {
    FetchLastSeenDatesIfNecessary();
    const auto isGone = [&](const std::string& id, int) {
        return !iapProductDetails.Contains(id) && !localStoreProductDetails.Contains(id);
    };
    lastSeenProductDates.RemoveWhere(isGone);
    lastSeenPurchasableProductDates.RemoveWhere(isGone);
    FlushLastSeenDatesIfNecessary(true);
}

// A local product is new if it was never seen, or if it can be bought now and wasn't seen while it
// could be. For a promotion that started at 900, with last-seen date 1000 and purchasable date
// 800, the first test fails but the second marks it once it is affordable. A free product stays
// new for as long as it can be bought, whatever its dates.
void StoreStore::RefreshPurchasableProducts(const std::optional<std::vector<std::string>>& productIds) {
    const auto isNew = [&](const LocalStoreProductDetails& product) {
        if (!Product::Seen(product, GetLastSeenDate(product.productId)))
            return true;
        return Local::IsPurchasable(product) &&
               (Local::IsFree(product) || !Product::Seen(product, GetLastSeenPurchasableDate(product.productId)));
    };
    RefreshMarks(unviewedPurchasableProducts, localStoreProductDetails, productIds, isNew);
}

// Rechecks just the products that cost one of the given things, for use when the player's amount
// of them changes. The set keeps a product with several matching costs from being checked twice.
// If nothing matches, an empty list is passed on, which doesn't mean the whole catalogue.
void StoreStore::RefreshPurchasableProducts(RewardType costType, const std::vector<int>& costIds) {
    HashSet<std::string> productIds;
    if (const MultiMap<int, std::string>* byCostId = localStoreProductsByCost.Find(costType)) {
        for (const int costId : costIds)
            productIds.AddAll(byCostId->Get(costId));
    }
    RefreshPurchasableProducts(productIds.ToVector());
}

void StoreStore::RefreshIapPurchasableProducts(const std::optional<std::vector<std::string>>& productIds) {
    const auto isNew = [&](const AppStoreProductDetails& product) {
        return !Product::Seen(product, GetLastSeenDate(product.productId));
    };
    RefreshMarks(unviewedIapPurchasableProducts, iapProductDetails, productIds, isNew);
}

void StoreStore::MarkAllPurchasableProductsAsViewed() {
    unviewedPurchasableProducts.Clear();
    unviewedIapPurchasableProducts.Clear();
    SetLastSeenDatesForAll(FloorToInt(Now()));
}

void StoreStore::MarkPurchasableProductAsViewed(const std::string& productId) {
    unviewedPurchasableProducts.Remove(productId);
    unviewedIapPurchasableProducts.Remove(productId);
    // Rounding down still covers a promotion that has just started: at 1000.7 the date becomes
    // 1000, and a start date in whole seconds can't be later than that if it has passed.
    SetLastSeenDate(productId, FloorToInt(Now()));
}

} // namespace Pellory
