#pragma once

#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/records/reward.h"
#include "game/common/records/timer_type.h"
#include "game/store/records/product_details.h"

#include <array>

namespace Pellory {

class AbstractTimerTracker;

/// What follows from the record of any product, and what the player owns.
class AbstractProductDetailsExtension {
public:
    enum class ProductRewardLayout { LIST = 1, GRID };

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
    /// `ABSTRACT_PROMO_PRODUCT` for how long it is on sale, `PRODUCT_PURCHASE_COOLDOWN` for when it can be had again.
    static Ref<AbstractTimerTracker> GetTimerTracker(const AbstractProductDetails& product, TimerType type);
    /// Whether buying it now would make up what the player lacks of the reward.
    static bool IsRewardAvailable(const AbstractProductDetails& product, const Reward& reward);
    static bool IsBadgeableProduct(const AbstractProductDetails& product, double now);
    /// A promotion that starts again is unseen again.
    static bool Seen(const AbstractProductDetails& product, int64_t lastSeenDate);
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
    /// An entry of the product's style, or an empty value. One of the wrong kind is logged, and counts as missing.
    template <class T>
    static T GetStyle(const AbstractProductDetails& product, std::string_view key) {
        const Value value = product.style.Get(key);
        if (!value.IsNull() && !value.Is<T>())
            LogWrongStyle(product, key);
        return value.AsOr<T>();
    }
    static bool HasStyleFlag(const AbstractProductDetails& product, std::string_view key) {
        return GetStyle<bool>(product, key);
    }
    static bool IsVip(const AbstractProductDetails& product) { return HasStyleFlag(product, "is_vip"); }
    static VipState GetVipState(const AbstractProductDetails& product);
    static std::vector<Reward::Detail> GetCostRewardDetails(const AbstractProductDetails& product);

private:
    static void LogWrongStyle(const AbstractProductDetails& product, std::string_view key);
};

} // namespace Pellory
