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

/// Where every purchase starts, and what the rest of the game asks about the catalogue.
class StoreService {
public:
    using LocalProductCallback = Completion<void(const Ref<RewardCollectingPacket>&)>;
    using IapProductCallback = Completion<void(bool successful)>;
    using ProductIdsByTab = MultiMap<int, std::string>;
    using Products = std::vector<Ref<AbstractProductDetails>>;

    static constexpr int PELLORY_ITEM_ID = 24090538;
    static constexpr RewardType PELLORY_REWARD_TYPE = RewardType::ITEM;

    /// Exactly one of the callbacks runs; a real-money purchase that has begun always ends in `iapProductCallback`.
    /// Only local products are sold in quantities. Throws `NotImplementedError` for a product of neither kind.
    static void BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                           LocalProductCallback localProductCallback, IapProductCallback iapProductCallback,
                           Completion<> failureCallback, int64_t amount = 1);
    /// Takes a free local product whose cooldown is over. False, with nothing called, for any other.
    static bool BuyProductAfterCooldownSpedup(const Handle<SceneNode>& caller, int64_t purchaseCooldownId,
                                              LocalProductCallback localProductCallback,
                                              IapProductCallback iapProductCallback, Completion<> failureCallback);
    /// Shows the rewards, starting from `senderTransform` if there is one, and tells the tutorial.
    static void OnPurchaseRewardPacketReceived(const RewardCollectingPacket& data,
                                               const AbstractProductDetails& productDetails,
                                               const Handle<SceneNode>& senderTransform = nullptr);
    /// The collected rewards, and the requirements that are not among them.
    static std::vector<Ref<Reward>> GetRewardsFromRewardPacket(const RewardCollectingPacket& data);
    static void ShowRewardToast(const std::vector<Ref<Reward>>& rewards);

    /// Asks the server for the catalogue, unless it is being asked already. `completion` runs however that ends.
    static void Refresh(Completion<> completion = {});
    static bool IsStoreAvailable();
    static bool PromotionsQueued();
    static bool IAPPromotionsReceived();

    /// Null for an unknown product, and for one that the app store has no price for.
    static Ref<StoreProductContentsViewAdapter> GetViewAdapterForProduct(const std::string& productId);
    static Ref<AbstractProductDetails> GetProductDetailsFromProductCooldownId(int64_t inCooldownProductId);
    static bool WillTimedProductBeBadged(const ProductInCooldown& product);
    /// The price times `multiplier`, written as the app store writes it; empty when there is no price.
    static std::string GetPriceMultiple(const IAPProductContentsViewAdapter& viewAdapter, double multiplier);
    static std::string GetProductIdsString(const std::vector<Ref<PlatformProduct>>& products);

    /// Cached until the catalogue's next commit.
    static const MultiMap<int, int>& SortingCategoryByTab();
    static const ProductIdsByTab& IapProductIdsByDisplayTab();
    static const ProductIdsByTab& LocalProductIdsByDisplayTab();
    /// -1 when no tab shows it.
    static int GetTabContainingProduct(const std::string& productId);
    static Ref<StoreSortingCategory> GetCategoryInfo(int sortingCategory);
    /// A type that has no style takes that of the basic type, or else a plain one.
    static SortingCategoryTypeStyle
    GetCategoryTypeStyle(const Ref<StoreSortingCategory>& categoryInfo,
                         std::optional<StoreSortingCategory::CategoryType> overrideCategoryType = {});
    static Dictionary<StoreSortingCategory::CategoryType, SortingCategoryTypeStyle> categoryTypeStyleMap;
    /// Counts the tab's products as seen.
    static void ClearBadges(int displayTab);

    static bool HasStoreProductWithReward(const Reward& reward) { return !GetProductsGrantingReward(reward).empty(); }
    /// Those of the app store come first.
    static Products GetProductsGrantingReward(const Reward& reward);
    /// The first of the next three that finds one, or null.
    static Ref<AppStoreProductDetails> SuggestAvailableProductBasedOnDesiredReward(const Reward& reward);
    static Ref<AppStoreProductDetails> GetLinkedProductForReward(const Reward& reward);
    static Ref<AppStoreProductDetails> GetRandomBundleContainingReward(const Reward& reward);
    /// The smallest that covers the reward's amount, or else the largest.
    static Ref<AppStoreProductDetails> GetBestNonBundleContainingReward(const Reward& reward);
    static Ref<Reward> GetPelloryRewardPointsReward(int amount);

    /// A subscription grants its attributes; any other product, those of the research in it.
    static bool DoesProductGrantAttributeGroup(const AbstractProductDetails& productDetails,
                                               const std::string& attributeGroupName,
                                               const ValueDictionary& context = {});
    static std::vector<Ref<Reward>> GetResearchRewardsForAttributeGroup(const std::string& attributeGroupName,
                                                                        const ValueDictionary& context = {});
    /// A product may appear more than once.
    static Products GetProductsGrantingAttributeGroup(const std::string& attributeGroupName,
                                                      const ValueDictionary& context = {});
    static std::vector<Ref<AppStoreProductDetails>>
    GetSubscriptionsGrantingAttributes(const HashSet<std::string>& attributeNames);
    static std::vector<Ref<AppStoreProductDetails>>
    GetSubscriptionsGrantingAttributeGroup(const std::string& attributeGroupName);
    /// Whether the player holds one that has not expired.
    static bool HasSubscriptionGrantingAttributeGroup(const std::string& attributeGroupName);
};

} // namespace Pellory
