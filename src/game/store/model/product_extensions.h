#pragma once

#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/records/reward.h"
#include "game/store/records/product_details.h"
#include "runtime/date_time.h"

#include <array>

// What follows from a product's record, the server's clock and what the player owns.

namespace Pellory {

class AbstractTimerTracker;
struct UserSubscription;

class AbstractProductDetailsExtension {
public:
    enum class ProductRewardLayout { LIST = 1, GRID };

    enum class ProductNotBuyableState {
        BUYING_IN_PROGRESS,
        PRODUCT_NOT_AVAILABLE,
        MAX_PURCHASE_REACHED,
        PROMO_ENDED,
        IN_COOLDOWN,
        PREREQUISITES_NOT_MET,
        NOT_ENOUGH_COSTS,
        PRODUCT_LOADING
    };

    struct VipState {
        /// The player has every perk that the product grants.
        bool active = true;
        /// Of the perk that ends first; null when none is timed.
        Ref<AbstractTimerTracker> expiryTimerTracker;
    };

    static constexpr std::array VIP_PRODUCT_ATTRIBUTE_GROUP_NAMES{
        PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS, PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS,
        PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS, PelloryAttributeGroups::REWARDED_VIDEO_SKIPADS};

    static bool IsLocalProduct(const Ref<AbstractProductDetails>& product);
    /// Names the product's timers. A local and an app-store product of one id have different ones.
    static int GetHashedProductId(const AbstractProductDetails& product);
    /// Whether buying it now would make up what the player lacks of the reward.
    static bool IsRewardAvailable(const AbstractProductDetails& product, const Reward& reward);
    static bool IsBadgeableProduct(const AbstractProductDetails& product, double now);
    /// A promotion that starts again is unseen again.
    static bool Seen(const AbstractProductDetails& product, int lastSeenDate);
    static bool IsSubscription(const AbstractProductDetails& product);
    static std::vector<int> AsUnlockHeroTypeList(const AbstractProductDetails& product);
    static const std::vector<Ref<RewardDescription>>& AsRewardDescriptionList(const AbstractProductDetails& product) {
        return product.rewardDescriptions;
    }
    /// Those to show, in the order to show them.
    static std::vector<Ref<RewardDescription>> GetDeliverableRewardDescriptions(const AbstractProductDetails& product);
    /// False for a product that sells an extra slot which the player is using already.
    static bool ShouldShowProduct(const AbstractProductDetails& product);
    static ProductRewardLayout GetRewardLayout(const AbstractProductDetails& product);
    static int GetRewardCount(const AbstractProductDetails& product);
    static bool HasStyleFlag(const AbstractProductDetails& product, std::string_view key);
    static bool IsVip(const AbstractProductDetails& product) { return HasStyleFlag(product, "is_vip"); }
    static VipState GetVipState(const AbstractProductDetails& product);
    static std::vector<Reward::Detail> GetCostRewardDetails(const AbstractProductDetails& product);
};

class AbstractPromoProductDetailsExtension {
public:
    using Product = AbstractPromoProductDetails;

    static bool IsBasic(const Product& product);
    static bool IsPromo(const Product& product);
    static bool IsHighlight(const Product& product);
    static bool IsTimedPromo(const Product& product);
    static bool CanHighlightOnViewOrAvailable(const Product& product);
    static bool HasCooldown(const Product& product) { return product.promoPurchaseCooldownSeconds > 0; }
    /// By the record: less than a second remains.
    static bool IsCooldownExpired(const Product& product);
    /// By the store, which keeps cooldowns only for available local products.
    static bool IsInCooldown(const Product& product);
    static std::optional<DateTime> GetPromoStartDateTime(const Product& product);
    static std::optional<DateTime> GetPromoEndDateTime(const Product& product);
    /// It has not ended; it need not have started.
    static bool IsPromoActive(const Product& product);
    /// Nothing without a limit, and never negative.
    static std::optional<int> AvailableAmount(const Product& product);
    static bool IsMaxAmountPurchased(const Product& product) { return AvailableAmount(product) == 0; }
    /// Neither sold out nor ended.
    static bool IsOnSale(const Product& product) { return !IsMaxAmountPurchased(product) && IsPromoActive(product); }
    static std::optional<int> GetDisplayTab(const Product& product);
};

class AppStoreProductDetailsExtension {
public:
    using Product = AppStoreProductDetails;

    enum class HighlightLayout { Default, PanelV2, Callout };

    static bool IsBundle(const Product& product);
    /// -1 when the product does not contain it. Its reward descriptions do not count.
    static int64_t GetMatchingRewardAmount(const Product& product, const Reward& reward);
    static bool HasEnough(const Product& product, const Reward& reward);
    /// Whether the app store has a price for it.
    static bool AvailableInStore(const Product& product);
    static bool IsRewardAvailable(const Product& product, const Reward& reward);
    /// Both give its premium currency, items, other rewards and reward descriptions, in that order.
    static std::vector<Ref<Reward>> AsRewardList(const Product& product);
    static std::vector<Ref<RewardDescription>> AsRewardDescriptionList(const Product& product);
    static bool ShowLocalizedTitle(const Product& product);
};

class LocalStoreProductDetailsExtension {
public:
    using Product = LocalStoreProductDetails;

    static bool IsFree(const Product& product);
    /// Its purchase requirements are met and it is not sold out.
    static bool IsAvailable(const Product& product);
    static bool IsPurchasable(const Product& product);
    static bool CanAffordProductCost(const Product& product, int64_t amount = 1);
    /// How many the player could pay for.
    static int64_t GetMaxPurchasableCount(const Product& product);
    static bool HasEnough(const Product& product, const Reward& reward);
    static int64_t GetMatchingRewardAmount(const Product& product, const Reward& reward);
    static bool IsRewardAvailable(const Product& product, const Reward& reward);
};

class UserSubscriptionExtension {
public:
    static bool IsActive(const UserSubscription& subscription);
};

} // namespace Pellory
