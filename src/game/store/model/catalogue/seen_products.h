#pragma once

#include "game/common/records/reward_type.h"
#include "observation/observable_hash_set.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// What the player has seen of the store, as it is kept on the device, and which products are therefore marked as new.
/// It is a part of `StoreStore`.
class SeenProducts {
public:
    static constexpr int DEFAULT_LAST_SEEN_DATE = 0;

    int64_t GetLastSeenDate(const std::string& productId);
    int64_t GetLastSeenPurchasableDate(const std::string& productId);
    /// Without `write`, a date is stored only by a later flush or trim.
    void SetLastSeenDate(const std::string& productId, int64_t timestamp, bool write = false);
    void SetLastSeenDatesForTab(int tab, int64_t timestamp, bool write = false);
    void SetLastSeenDatesForAll(int64_t timestamp, bool write = false);
    void FlushLastSeenDatesIfNecessary(bool write);
    /// Forgets the products that have left the catalogue, and stores the rest. Before it has come, nothing has left it.
    void TrimLastSeenDict();

    /// These decide anew which products are marked as new; by default, for all of them.
    void RefreshPurchasableProducts(const std::optional<std::vector<std::string>>& productIds = {});
    void RefreshPurchasableProducts(RewardType costType, const std::vector<int>& costIds);
    void RefreshIapPurchasableProducts(const std::optional<std::vector<std::string>>& productIds = {});
    void MarkAllPurchasableProductsAsViewed();
    void MarkPurchasableProductAsViewed(const std::string& productId);

    /// True the first time that the player meets it on this device.
    static bool CheckNewTimedPromoAndAdd(const std::string& productId);

    /// The products marked as new. They do not wait for the store's transaction.
    ObservableHashSet<std::string> unviewedPurchasableProducts;
    ObservableHashSet<std::string> unviewedIapPurchasableProducts;

private:
    void FetchLastSeenDatesIfNecessary();

    bool hasFetchedLastSeenDates = false;
    Dictionary<std::string, int64_t> lastSeenProductDates;
    Dictionary<std::string, int64_t> lastSeenPurchasableProductDates;
};

} // namespace Pellory
