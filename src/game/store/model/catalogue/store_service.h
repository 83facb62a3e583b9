#pragma once

#include "foundation/collections/multi_map.h"
#include "game/common/records/reward_type.h"
#include "game/store/records/product_details.h"
#include "game/store/records/store_layout.h"

namespace Engine {
class SceneNode;
struct PlatformProduct;
} // namespace Engine

namespace Pellory {

class IAPProductContentsViewAdapter;
class StoreProductContentsViewAdapter;
struct ProductInCooldown;
struct RewardCollectingPacket;
struct SortingCategoryTypeStyle;

/// Starts purchases, shows their rewards, and finds products in the shop's catalogue.
class StoreService {
public:
    using LocalProductCallback = Completion<void(const Ref<RewardCollectingPacket>&)>;
    using IapProductCallback = Completion<void(bool successful)>;
    using ProductIdsByTab = MultiMap<int, std::string>;
    using Products = std::vector<Ref<AbstractProductDetails>>;

    static constexpr int PELLORY_ITEM_ID = 24090538;
    static constexpr RewardType PELLORY_REWARD_TYPE = RewardType::ITEM;

    /// Buys a product. Then exactly one callback runs: `localProductCallback` after buying a local product,
    /// `iapProductCallback` after a real-money purchase, even if it has failed, and `failureCallback` in all other
    /// cases. Only local products can be bought several at a time.
    static void BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                           LocalProductCallback localProductCallback, IapProductCallback iapProductCallback,
                           Completion<> failureCallback, int64_t amount = 1);
    /// Buys a free local product after its cooldown. `purchaseCooldownId` is the id of the cooldown. If the cooldown is
    /// still running, or if the first of the product's `costs` isn't 0, returns false and runs no callback.
    static bool BuyProductAfterCooldownSpedup(const Handle<SceneNode>& caller, int64_t purchaseCooldownId,
                                              LocalProductCallback localProductCallback,
                                              IapProductCallback iapProductCallback, Completion<> failureCallback);
    /// Shows the rewards of a purchase and notifies the tutorial. If the icons of the rewards fly out of a node, this
    /// is `rewardBurstOrigin`.
    static void OnPurchaseRewardPacketReceived(const RewardCollectingPacket& data,
                                               const AbstractProductDetails& productDetails,
                                               const Handle<SceneNode>& rewardBurstOrigin = nullptr);
    /// Returns the packet's `collectedRewards`. Adds a reward for each of its `userRequirements`, if players may see
    /// the requirement and it isn't among the collected rewards yet.
    static std::vector<Ref<Reward>> GetRewardsFromRewardPacket(const RewardCollectingPacket& data);
    static void ShowRewardToast(const std::vector<Ref<Reward>>& rewards);

    /// Fetches the catalogue, or joins the refresh that is already running. `completion` runs even if the refresh
    /// fails. The prices of app-store products may arrive later.
    static void Refresh(Completion<> completion = {});
    static bool IsStoreAvailable();
    static bool PromotionsQueued();
    static bool IAPPromotionsReceived();

    /// Returns an adapter for the product's current record. Null if the product is unknown, or if it costs real money
    /// and the app store has no price for it.
    static Ref<StoreProductContentsViewAdapter> GetViewAdapterForProduct(const std::string& productId);
    static Ref<AbstractProductDetails> GetProductDetailsFromProductCooldownId(int64_t inCooldownProductId);
    static bool WillTimedProductBeBadged(const ProductInCooldown& product);
    /// Returns the price times `multiplier`, in the format of the app store's price. The text is empty if there is no
    /// price.
    static std::string GetPriceMultiple(const IAPProductContentsViewAdapter& viewAdapter, double multiplier);
    static std::string GetProductIdsString(const std::vector<Ref<PlatformProduct>>& products);

    /// Maps each tab of the shop to the ids of its categories. The next two functions map each tab to the ids of its
    /// app-store products and of its local products. All three cache the result until the catalogue changes.
    static const MultiMap<int, int>& SortingCategoriesByTab();
    static const ProductIdsByTab& IapProductIdsByDisplayTab();
    static const ProductIdsByTab& LocalProductIdsByDisplayTab();
    /// Returns the id of the tab that shows the product, or -1 if there is none.
    static int GetTabContainingProduct(const std::string& productId);
    static Ref<StoreSortingCategory> GetCategoryInfo(int sortingCategory);
    /// Returns the style for the type of the category. If this type has no style, returns the style of the type BASIC,
    /// or else a default one.
    static SortingCategoryTypeStyle
    GetCategoryTypeStyle(const Ref<StoreSortingCategory>& categoryInfo,
                         std::optional<StoreSortingCategory::CategoryType> overrideCategoryType = {});
    static Dictionary<StoreSortingCategory::CategoryType, SortingCategoryTypeStyle> categoryTypeStyleMap;
    /// Remembers that the player has seen the products of the tab, and updates which products are marked as new.
    static void ClearBadges(int displayTab);

    static bool HasStoreProductWithReward(const Reward& reward) { return !GetProductsGrantingReward(reward).empty(); }
    /// Returns the products on sale that contain so much of the reward that the player would own at least
    /// `reward.amount` after buying one of them. App-store products come first.
    static Products GetProductsGrantingReward(const Reward& reward);
    /// Finds an app-store product to suggest to a player who wants the reward. Tries the next three functions in turn.
    /// Returns null if none of them finds a product.
    static Ref<AppStoreProductDetails> SuggestAvailableProductBasedOnDesiredReward(const Reward& reward);
    static Ref<AppStoreProductDetails> GetLinkedProductForReward(const Reward& reward);
    static Ref<AppStoreProductDetails> GetRandomBundleContainingReward(const Reward& reward);
    /// Searches the app-store products on sale, without bundles. Returns the product with the smallest amount that
    /// covers the reward's amount. If none covers it, returns the product with the largest amount.
    static Ref<AppStoreProductDetails> GetBestNonBundleContainingReward(const Reward& reward);
    static Ref<Reward> GetPelloryRewardPointsReward(int amount);

    /// Whether the player gets attributes of this group by buying the product. For a subscription, this only depends on
    /// the attributes that the tables list for it. Any other product must be on sale and contain a requirement, such as
    /// a perk, that increases attributes of this group.
    static bool DoesProductGrantAttributeGroup(const AbstractProductDetails& productDetails,
                                               const std::string& attributeGroupName,
                                               const DictionaryRef& context = {});
    static std::vector<Ref<Reward>> GetResearchRewardsForAttributeGroup(const std::string& attributeGroupName,
                                                                        const DictionaryRef& context = {});
    /// Returns the products that grant attributes of this group. The result may contain a product more than once.
    static Products GetProductsGrantingAttributeGroup(const std::string& attributeGroupName,
                                                      const DictionaryRef& context = {});
    static std::vector<Ref<AppStoreProductDetails>>
    GetSubscriptionsGrantingAttributes(const HashSet<std::string>& attributeNames);
    static std::vector<Ref<AppStoreProductDetails>>
    GetSubscriptionsGrantingAttributeGroup(const std::string& attributeGroupName);
    /// Whether the player has an active subscription that grants attributes of this group.
    static bool HasSubscriptionGrantingAttributeGroup(const std::string& attributeGroupName);
};

} // namespace Pellory
