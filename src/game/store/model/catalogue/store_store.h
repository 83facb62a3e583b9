#pragma once

#include "app/stores/base_store.h"
#include "foundation/collections/multi_map.h"
#include "game/common/records/reward_type.h"
#include "game/store/model/product_in_cooldown.h"
#include "game/store/records/product_details.h"
#include "game/store/records/purchase_result.h"
#include "game/store/records/store_layout.h"
#include "game/store/records/subscription.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_hash_set.h"
#include "observation/observable_list.h"
#include "platform/device/platform_product.h"

namespace Nuvo {
class BaseUserKeyValueStorage;
}

namespace Pellory {

struct GameState;

/// The shop: its catalogue with the indexes derived from it, the player's subscriptions and purchases, and what
/// the player has seen of it. That last is kept on the device, from the first game state on.
class StoreStore : public BaseStore<StoreStore> {
public:
    using ProductsByHeroType = ObservableDictionary<int, std::vector<Ref<AbstractProductDetails>>>;
    using PromoList = ObservableList<Ref<AbstractPromoProductDetails>>;

    static constexpr int DEFAULT_LAST_SEEN_DATE = 0;

    StoreStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// See `AbstractProductDetailsExtension::GetHashedProductId`.
    int HashProductId(const AbstractProductDetails& product);
    bool HasActiveSubscription(const std::string& productId) const;
    /// Adds and replaces; nothing is removed.
    void UpdateNativeProductInfo(const std::vector<Ref<PlatformProduct>>& products);
    void UpdateTimedPromoProducts();
    void UpdateListOfHighlightProducts();

    /// The local products, then those that the app store has a price for.
    std::vector<Ref<AbstractPromoProductDetails>> SellableProducts() const;

    /// For `StoreService::Refresh`. Those waiting for the end hear of it after the store's observers.
    void EndRefresh();
    void WaitForRefresh(Completion<> completion) { refreshWaiters.push_back(std::move(completion)); }
    /// How many lists of app-store products have arrived. Each ends a refresh, once its prices are known.
    int IapUpdateCount() const { return iapUpdateCount; }

    int GetLastSeenDate(const std::string& productId);
    int GetLastSeenPurchasableDate(const std::string& productId);
    /// Without `write`, a date is stored only by a later flush or trim.
    void SetLastSeenDate(const std::string& productId, int timestamp, bool write = false);
    void SetLastSeenDatesForTab(int tab, int timestamp, bool write = false);
    void SetLastSeenDatesForAll(int timestamp, bool write = false);
    void FlushLastSeenDatesIfNecessary(bool write);
    /// Forgets the products that have left the catalogue, and stores the rest.
    void TrimLastSeenDict();

    /// These decide anew which products are marked as new; by default, for all of them.
    void RefreshPurchasableProducts(const std::optional<std::vector<std::string>>& productIds = {});
    void RefreshPurchasableProducts(RewardType costType, const std::vector<int>& costIds);
    void RefreshIapPurchasableProducts(const std::optional<std::vector<std::string>>& productIds = {});
    void MarkAllPurchasableProductsAsViewed();
    void MarkPurchasableProductAsViewed(const std::string& productId);

    ObservableObject<bool> isRefreshing;
    /// The app store's records, which have the prices.
    ObservableDictionary<std::string, Ref<PlatformProduct>> nativeProducts;
    ObservableDictionary<std::string, Ref<AppStoreProductDetails>> iapProductDetails;
    ObservableDictionary<std::string, Ref<LocalStoreProductDetails>> localStoreProductDetails;
    ObservableDictionary<int64_t, Ref<LocalStoreProductDetails>> localStoreProductDetailsByHashedProductIds;
    ObservableDictionary<int64_t, Ref<AppStoreProductDetails>> iapStoreProductDetailsByHashedProductIds;
    ObservableDictionary<int, Ref<StoreSortingCategory>> sortingCategories;
    ObservableDictionary<int, Ref<StoreDisplayTab>> storeDisplayTabs;
    /// Also keeps the products that have left the catalogue, as one does when it is bought.
    Dictionary<std::string, Ref<AbstractProductDetails>> allProductDetailsCache;
    PromoList highlightProductDetails;
    /// The one that ends first comes first.
    PromoList timedPromoProductDetails;
    /// The products marked as new. These two and the cooldowns do not wait for the store's transaction.
    ObservableHashSet<std::string> unviewedPurchasableProducts;
    ObservableHashSet<std::string> unviewedIapPurchasableProducts;
    ObservableDictionary<int64_t, Ref<ProductInCooldown>> purchasableProductsInCooldownByHashedProductIds;
    /// Expired ones stay.
    ObservableDictionary<std::string, Ref<UserSubscription>> userSubscriptions;
    ObservableObject<bool> promotionsQueued;
    Dictionary<int, std::string> hashedProductIdToProductId;
    ProductsByHeroType iapHeroUnlockProductDetails;
    ProductsByHeroType localStoreHeroUnlockProductDetails;
    ObservableDictionary<std::string, Ref<IAPPurchaseCountDetails>> iapPurchaseHistory;
    ObservableObject<int> lifetimeSpend;
    /// Product ids by cost type and cost id.
    Dictionary<RewardType, MultiMap<int, std::string>> localStoreProductsByCost;
    /// Of the timed promotions that the player last met for the first time, the one that ends first.
    ObservableObject<Ref<AbstractPromoProductDetails>> timedPromoToDisplay;

private:
    static constexpr std::string_view LAST_SEEN_KEY = "last_seen";
    static constexpr std::string_view LAST_SEEN_PURCHASABLE_KEY = "last_seen_purchasable";
    static constexpr std::string_view TIMED_PROMOS_SEEN_KEY = "timed_promos_seen";

    // A null list changes nothing.
    void UpdateIAPProductDetails(const std::optional<std::vector<Ref<AppStoreProductDetails>>>& products);
    void RequestNativeProducts();
    void OnNativeProducts(const std::vector<Ref<PlatformProduct>>& products);
    void FinishIapUpdate();
    void UpdateLocalStoreProductDetails(const std::optional<std::vector<Ref<LocalStoreProductDetails>>>& products);
    void UpdateCooldown(const LocalStoreProductDetails& product);
    void UpdatePromosQueued(bool queued) { promotionsQueued.SetVal(queued); }
    void UpdateSortingCategories(const std::vector<Ref<StoreSortingCategory>>& categories);
    void UpdateStoreDisplayTabs(const std::vector<Ref<StoreDisplayTab>>& tabs);
    void UpdateUserSubscriptions(const Dictionary<std::string, Ref<UserSubscription>>& subscriptions);
    void UpdateIAPPurchaseHistory(const std::optional<std::vector<Ref<IAPPurchaseCountDetails>>>& history);
    void UpdateLockedPromoPrerequisites(const std::vector<Ref<PrerequisiteSet>>& sets);
    void OnPrerequisiteSetUpdate();
    void CompleteRefreshWaiters();

    /// True the first time that the player meets it on this device.
    bool CheckNewTimedPromoAndAdd(const std::string& productId);
    void FetchLastSeenDatesIfNecessary();

    Dictionary<std::string, int> productIdToHashedProductId;
    std::vector<Ref<PrerequisiteSet>> lockedPromoPrerequisites;
    std::vector<Completion<>> refreshWaiters;
    int iapUpdateCount = 0;
    Ref<BaseUserKeyValueStorage> persistentKeyValueStorage;
    bool hasFetchedLastSeenDates = false;
    Dictionary<std::string, int> lastSeenProductDates;
    Dictionary<std::string, int> lastSeenPurchasableProductDates;
};

} // namespace Pellory
