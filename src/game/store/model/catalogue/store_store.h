#pragma once

#include "app/stores/base_store.h"
#include "foundation/collections/multi_map.h"
#include "game/store/model/catalogue/seen_products.h"
#include "game/store/model/product_in_cooldown.h"
#include "game/store/records/product_details.h"
#include "game/store/records/purchase_result.h"
#include "game/store/records/store_layout.h"
#include "game/store/records/subscription.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_list.h"
#include "platform/device/platform_product.h"

namespace Pellory {

struct GameState;

/// The shop: its catalogue with the indexes derived from it, the player's subscriptions and purchases, and what
/// the player has seen of it.
class StoreStore : public BaseStore<StoreStore> {
public:
    using ProductsByHeroType = ObservableDictionary<int, std::vector<Ref<AbstractProductDetails>>>;
    using PromoList = ObservableList<Ref<AbstractPromoProductDetails>>;

    StoreStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// See `AbstractProductDetailsExtension::GetHashedProductId`.
    int HashProductId(const AbstractProductDetails& product);
    bool HasActiveSubscription(const std::string& productId) const;
    std::optional<int64_t> NextSubscriptionExpiry() const;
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

    ObservableObject<bool> isRefreshing;
    /// Whether a refresh has ever succeeded.
    bool hasCatalogue = false;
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
    /// These do not wait for the store's transaction.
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
    SeenProducts seenProducts;

private:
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

    Dictionary<std::string, int> productIdToHashedProductId;
    std::vector<Ref<PrerequisiteSet>> lockedPromoPrerequisites;
    std::vector<Completion<>> refreshWaiters;
    int iapUpdateCount = 0;
};

} // namespace Pellory
