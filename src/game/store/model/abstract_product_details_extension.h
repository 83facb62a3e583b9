#pragma once

#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/records/reward.h"
#include "game/common/records/timer_type.h"
#include "game/store/records/product_details.h"

#include <array>

namespace Pellory {

class AbstractTimerTracker;

/// Functions for all products of the shop, whether they are sold for real money or not.
class AbstractProductDetailsExtension {
public:
    enum class ProductRewardLayout { LIST = 1, GRID };

    struct VipState {
        /// Whether the player already has all VIP perks that the product grants, even if the player got them in another
        /// way. VIP perks are extra slots and the skipping of videos.
        bool active = true;
        /// The timer of the perk that ends first. Null if `active` is false, if the product is an active subscription,
        /// or if no perk has a timer.
        Ref<AbstractTimerTracker> expiryTimerTracker;
    };

    static constexpr std::array VIP_PRODUCT_ATTRIBUTE_GROUP_NAMES{
        PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS, PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS,
        PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS, PelloryAttributeGroups::REWARDED_VIDEO_SKIPADS};

    static bool IsLocalProduct(const Ref<AbstractProductDetails>& product);
    /// Returns a hash of the product's id and kind (local or app-store product). It is the id of the product's timers.
    static int GetHashedProductId(const AbstractProductDetails& product);
    /// Returns the tracker of one of the product's timers. The timer `ABSTRACT_PROMO_PRODUCT` ends at the end date of
    /// the promotion, and `PRODUCT_PURCHASE_COOLDOWN` ends when the product can be bought again.
    static Ref<AbstractTimerTracker> GetTimerTracker(const AbstractProductDetails& product, TimerType type);
    /// Whether the product is on sale and contains enough of the reward, so that the player would own at least
    /// `reward.amount` after buying it. An app-store product must also have a price.
    static bool IsRewardAvailable(const AbstractProductDetails& product, const Reward& reward);
    static bool IsBadgeableProduct(const AbstractProductDetails& product, double now);
    /// Whether the product counts as seen if the player last saw it at `lastSeenDate`. A promotion must have been seen
    /// since its start date.
    static bool Seen(const AbstractProductDetails& product, int64_t lastSeenDate);
    static bool IsSubscription(const AbstractProductDetails& product);
    static std::vector<int> AsUnlockHeroTypeList(const AbstractProductDetails& product);
    static const std::vector<Ref<RewardDescription>>& AsRewardDescriptionList(const AbstractProductDetails& product) {
        return product.rewardDescriptions;
    }
    /// Returns the rewards that views may show, in display order. Leaves out hidden rewards and those of an unsupported
    /// type.
    static std::vector<Ref<RewardDescription>> GetDeliverableRewardDescriptions(const AbstractProductDetails& product);
    /// Whether the shop should offer the product. Returns false if it grants the extra march slot, and the player
    /// already has this slot. Also returns false if it grants a construction slot while two constructions are running,
    /// or a research slot while two researches are running.
    static bool ShouldShowProduct(const AbstractProductDetails& product);
    static ProductRewardLayout GetRewardLayout(const AbstractProductDetails& product);
    static int GetRewardCount(const AbstractProductDetails& product);
    /// Returns an entry of the product's style, which is a dictionary with settings for the display. If the entry is
    /// missing or isn't a `T`, returns the default value of `T`. A wrong type is also logged.
    template <class T>
    static T GetStyle(const AbstractProductDetails& product, std::string_view key) {
        const Value value = product.style.Get(key);
        if (!value.IsNull() && !value.Is<T>())
            LogWrongStyle(product, key);
        return value.AsOrDefault<T>();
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
