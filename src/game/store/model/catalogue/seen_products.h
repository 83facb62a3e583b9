#pragma once

#include "game/common/records/reward_type.h"
#include "observation/observable_hash_set.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Remembers on the device when the player last saw each product of the shop, and marks products as new. `StoreStore`
/// contains the only instance.
class SeenProducts {
public:
    static constexpr int DEFAULT_LAST_SEEN_DATE = 0;

    int64_t GetLastSeenDate(const std::string& productId);
    int64_t GetLastSeenPurchasableDate(const std::string& productId);
    /// Sets when the player last saw the product. If `saveNow` is false, the date is not saved on the device until
    /// another call saves all dates.
    void SetLastSeenDate(const std::string& productId, int64_t timestamp, bool saveNow = false);
    void SetLastSeenDatesForTab(int tab, int64_t timestamp, bool saveNow = false);
    void SetLastSeenDatesForAll(int64_t timestamp, bool saveNow = false);
    void FlushLastSeenDatesIfNecessary(bool saveNow);
    /// The device remembers when the player last saw each product. Removes these dates for products that are no longer
    /// in the catalogue, and saves the others. Removes nothing as long as the catalogue hasn't arrived.
    void TrimLastSeenDict();

    /// Updates which local products are marked as new. Without `productIds`, updates all of them. The next function
    /// updates those with a cost of the type `costType` and one of `costIds`, and the one after it the app-store
    /// products.
    void RefreshPurchasableProducts(const std::optional<std::vector<std::string>>& productIds = {});
    void RefreshPurchasableProducts(RewardType costType, const std::vector<int>& costIds);
    void RefreshIapPurchasableProducts(const std::optional<std::vector<std::string>>& productIds = {});
    void MarkAllPurchasableProductsAsViewed();
    void MarkPurchasableProductAsViewed(const std::string& productId);

    /// Remembers on the device that this timed promotion was offered. Returns true only the first time.
    static bool CheckNewTimedPromoAndAdd(const std::string& productId);

    /// The ids of the local products that are marked as new. This and the next set aren't part of the store's
    /// transaction, so their observers are notified immediately.
    ObservableHashSet<std::string> unviewedPurchasableProducts;
    ObservableHashSet<std::string> unviewedIapPurchasableProducts;

private:
    void FetchLastSeenDatesIfNecessary();

    bool hasFetchedLastSeenDates = false;
    Dictionary<std::string, int64_t> lastSeenProductDates;
    Dictionary<std::string, int64_t> lastSeenPurchasableProductDates;
};

} // namespace Pellory
