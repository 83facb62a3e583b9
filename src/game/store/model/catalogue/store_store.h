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

/// Contains the shop's catalogue with several indexes, the player's subscriptions and purchases, and which products the
/// player has seen.
class StoreStore : public BaseStore<StoreStore> {
public:
    using ProductsByHeroType = ObservableDictionary<int, std::vector<Ref<AbstractProductDetails>>>;
    using PromoList = ObservableList<Ref<AbstractPromoProductDetails>>;

    StoreStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Returns the product's hashed id; see `AbstractProductDetailsExtension::GetHashedProductId`.
    int HashProductId(const AbstractProductDetails& product);
    bool HasActiveSubscription(const std::string& productId) const;
    std::optional<int64_t> NextSubscriptionExpiry() const;
    /// Adds the products to `nativeProducts`, or replaces those with the same ids. Never removes a product.
    void UpdateNativeProductInfo(const std::vector<Ref<PlatformProduct>>& products);
    void UpdateTimedPromoProducts();
    void UpdateListOfHighlightProducts();

    /// Returns the local products, followed by the app-store products that have a price.
    std::vector<Ref<AbstractPromoProductDetails>> SellableProducts() const;

    /// Ends the refresh that `StoreService::Refresh` has begun. The completions that were passed to `WaitForRefresh`
    /// run later.
    void EndRefresh();
    void WaitForRefresh(Completion<> completion) { refreshWaiters.push_back(std::move(completion)); }
    /// Returns the number of times that the server has sent the list of app-store products. `StoreService::Refresh`
    /// uses this number to find out whether an answer contained the list.
    int ReceivedIapListCount() const { return receivedIapListCount; }

    ObservableObject<bool> isRefreshing;
    /// Whether the catalogue has been fetched at least once.
    bool hasCatalogue = false;
    /// The app store's records of the products, which contain the prices. The keys are product ids.
    ObservableDictionary<std::string, Ref<PlatformProduct>> nativeProducts;
    ObservableDictionary<std::string, Ref<AppStoreProductDetails>> iapProductDetails;
    ObservableDictionary<std::string, Ref<LocalStoreProductDetails>> localStoreProductDetails;
    ObservableDictionary<int64_t, Ref<LocalStoreProductDetails>> localStoreProductDetailsByHashedProductIds;
    ObservableDictionary<int64_t, Ref<AppStoreProductDetails>> iapStoreProductDetailsByHashedProductIds;
    ObservableDictionary<int, Ref<StoreSortingCategory>> sortingCategories;
    ObservableDictionary<int, Ref<StoreDisplayTab>> storeDisplayTabs;
    /// Contains every product that has been in the catalogue since the game started, even if the product has left the
    /// catalogue.
    Dictionary<std::string, Ref<AbstractProductDetails>> allProductDetailsCache;
    PromoList highlightProductDetails;
    /// Sorted by end date, the earliest first.
    PromoList timedPromoProductDetails;
    /// The purchase cooldowns of local products. This dictionary isn't part of the store's transaction, so its
    /// observers are notified immediately.
    ObservableDictionary<int64_t, Ref<ProductInCooldown>> purchasableProductsInCooldownByHashedProductIds;
    /// The player's subscriptions, including expired ones.
    ObservableDictionary<std::string, Ref<UserSubscription>> userSubscriptions;
    ObservableObject<bool> promotionsQueued;
    Dictionary<int, std::string> hashedProductIdToProductId;
    ProductsByHeroType iapHeroUnlockProductDetails;
    ProductsByHeroType localStoreHeroUnlockProductDetails;
    ObservableDictionary<std::string, Ref<IAPPurchaseCountDetails>> iapPurchaseHistory;
    ObservableObject<int> lifetimeSpend;
    /// Maps the type and the id of a cost to the ids of the products with this cost.
    Dictionary<RewardType, MultiMap<int, std::string>> localStoreProductsByCost;
    /// The timed promotion that most recently appeared in the catalogue for the first time. It is shown to the player
    /// in a pop-up. If several appeared at once, this is normally the one that ends first.
    ObservableObject<Ref<AbstractPromoProductDetails>> timedPromoToDisplay;
    SeenProducts seenProducts;

private:
    // This function and the other ones with an optional list do nothing if the list is null.
    void UpdateIAPProductDetails(const std::optional<std::vector<Ref<AppStoreProductDetails>>>& products);
    /// Keeps the product's record even after the product has left the catalogue. For example, an order for it may still
    /// be delivered.
    void KeepAfterLeavingCatalogue(const Ref<AbstractProductDetails>& product);
    void RequestAppStorePrices();
    void OnAppStorePrices(const std::vector<Ref<PlatformProduct>>& products);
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
    int receivedIapListCount = 0;
};

} // namespace Pellory
