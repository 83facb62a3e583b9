/*
 * Answers questions about a store product for the views: whether it is available, new or visible,
 * what it contains and costs, and how long its VIP perks last. Many answers depend on the concrete
 * kind of product, which is found by a dynamic cast; a product of another kind gets a neutral
 * answer such as false or an empty list. The rest comes from the stores and services of timers,
 * attributes and subscriptions, so results can change while the product stays the same.
 */
#include "game/store/model/abstract_product_details_extension.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/config_store.h"
#include "game/home/model/city_service.h"
#include "game/realm/model/realm_attribute_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/app_store_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "game/store/model/product_reward_utils.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using Promo = AbstractPromoProductDetailsExtension;

} // namespace

bool AbstractProductDetailsExtension::IsLocalProduct(const Ref<AbstractProductDetails>& product) {
    return product.Is<LocalStoreProductDetails>();
}

int AbstractProductDetailsExtension::GetHashedProductId(const AbstractProductDetails& product) {
    return StoreStore::Instance().HashProductId(product);
}

Ref<AbstractTimerTracker> AbstractProductDetailsExtension::GetTimerTracker(const AbstractProductDetails& product,
                                                                           TimerType type) {
    // Timers are keyed by an integer, so the hash stands in for the product's id. A lookup finds
    // the timer only if it was registered under the same hash.
    return TimerTrackingController::Instance().GetTracker(type, GetHashedProductId(product));
}

bool AbstractProductDetailsExtension::IsRewardAvailable(const AbstractProductDetails& product, const Reward& reward) {
    if (const auto* local = dynamic_cast<const LocalStoreProductDetails*>(&product))
        return LocalStoreProductDetailsExtension::IsRewardAvailable(*local, reward);
    // The pointer is null for a product that is neither local nor from the app store, and then no
    // reward is available.
    const auto* iap = dynamic_cast<const AppStoreProductDetails*>(&product);
    return iap && AppStoreProductDetailsExtension::IsRewardAvailable(*iap, reward);
}

bool AbstractProductDetailsExtension::IsBadgeableProduct(const AbstractProductDetails& product, double now) {
    const auto* details = dynamic_cast<const AbstractPromoProductDetails*>(&product);
    // All products of the catalogue have these details, even those that aren't promotions.
    if (!details)
        return false;
    // Basic products qualify at once, whatever their dates say.
    const bool isOrdinary = Promo::IsBasic(*details);
    if (isOrdinary)
        return true;
    // A promotion needs a start date, while a missing end date leaves it open-ended. Both limits
    // are inclusive: with a start of 100 and an end of 200, the times 100 and 200 qualify, but 99
    // and 201 don't.
    const bool isPromotion = Promo::IsPromo(*details);
    return isPromotion && details->promoStartDate && now >= *details->promoStartDate &&
           (!details->promoEndDate || now <= *details->promoEndDate);
}

bool AbstractProductDetailsExtension::Seen(const AbstractProductDetails& product, int64_t lastSeenDate) {
    const auto* details = dynamic_cast<const AbstractPromoProductDetails*>(&product);
    if (!details)
        return false;
    // For a basic product one viewing at any time is enough. A promotion must have been viewed
    // since its start: with a start of 100, a last viewing at 90 doesn't count, so a promotion
    // with a new start date is unseen again. Without a start date it is never seen.
    return Promo::IsBasic(*details) ? lastSeenDate > 0
                                    : details->promoStartDate && lastSeenDate >= *details->promoStartDate;
}

bool AbstractProductDetailsExtension::IsSubscription(const AbstractProductDetails& product) {
    // Returns false for all subscriptions except the second builder.
    return product.productId == ConfigStore::Config().secondBuilderProductId;
}

// Returns the hero types of the product's rewards of the type `HERO_GRANT`. Despite the function's name, rewards of the
// type `HERO_UNLOCK` don't count.
std::vector<int> AbstractProductDetailsExtension::AsUnlockHeroTypeList(const AbstractProductDetails& product) {
    std::vector<int> heroTypes;
    for (const Ref<RewardDescription>& description : product.rewardDescriptions) {
        if (description->rewardType == RewardType::HERO_GRANT)
            heroTypes.push_back(description->RewardId());
    }
    return heroTypes;
}

// Returns those of the product's `rewardDescriptions` that views may show.
std::vector<Ref<RewardDescription>>
AbstractProductDetailsExtension::GetDeliverableRewardDescriptions(const AbstractProductDetails& product) {
    std::vector<Ref<RewardDescription>> displayed;
    for (const Ref<RewardDescription>& description : product.rewardDescriptions) {
        // Random rewards aren't supported in products.
        if (description->rewardType == RewardType::ROLL) {
            // The reward is only logged and left out; the product's other rewards are still
            // returned.
            Logging::LogError("{0} products has a product ({1}) with unsupported reward_type ({2})",
                              dynamic_cast<const LocalStoreProductDetails*>(&product) ? "Local Store" : "IAP",
                              product.productId, description->rewardType);
        } else if (ProductRewardUtils::IsTypeSupported(*description) &&
                   ICloneableRewardInfoExtensions::ShouldDisplay(*description)) {
            displayed.push_back(description);
        }
    }
    // Rewards with the same `sortOrder` begin with the highest sort key.
    Sort(displayed, RewardDescriptionComparer(/*reverseSortKeys=*/true));
    return displayed;
}

// Each of the three checks can hide the product on its own, so each has to return true for
// products that it isn't concerned with.
bool AbstractProductDetailsExtension::ShouldShowProduct(const AbstractProductDetails& product) {
    return CityService::ShouldShowExtraConstructionSlotProduct(product) &&
           RequirementUserDataUtils::ShouldShowExtraResearchSlotProduct(product) &&
           RealmAttributeUtils::ShouldShowExtraMarchSlotProduct(product);
}

auto AbstractProductDetailsExtension::GetRewardLayout(const AbstractProductDetails& product) -> ProductRewardLayout {
    // A style without a usable layout falls back to LIST.
    return product.style.Get("reward_layout").AsOr(ProductRewardLayout::LIST);
}

int AbstractProductDetailsExtension::GetRewardCount(const AbstractProductDetails& product) {
    // Counts the descriptions unfiltered, so the result can be higher than the number that
    // GetDeliverableRewardDescriptions returns.
    size_t count = product.rewardDescriptions.size();
    // Points count as one reward, however many there are, because the comparison adds 0 or 1.
    // Three descriptions, 500 points, two items and one app item give 3 + 1 + 2 + 1 = 7.
    if (const auto* iap = dynamic_cast<const AppStoreProductDetails*>(&product))
        count += (iap->productPoints > 0) + iap->productItemList.size() + iap->productAppItemList.size();
    return static_cast<int>(count);
}

void AbstractProductDetailsExtension::LogWrongStyle(const AbstractProductDetails& product, std::string_view key) {
    Logging::LogError("The style of {0} has a value of the wrong kind under {1}", product.productId, key);
}

auto AbstractProductDetailsExtension::GetVipState(const AbstractProductDetails& product) -> VipState {
    // The product counts as active unless the loop finds a VIP perk that it grants and the player lacks.
    Ref<AbstractTimerTracker> earliestExpiry;
    for (const char* group : VIP_PRODUCT_ATTRIBUTE_GROUP_NAMES) {
        if (!StoreService::DoesProductGrantAttributeGroup(product, group))
            continue;
        const bool hasPerk = AttributeService::Query(group) > 0;
        // One missing perk settles the result, so perks checked earlier and their expiry no longer
        // matter.
        if (!hasPerk)
            return {.active = false, .expiryTimerTracker = nullptr};
        // As long as the subscription is active, the player keeps the perk, even if its other sources end.
        if (StoreStore::Instance().HasActiveSubscription(product.productId))
            continue;
        // The product stops being active as soon as the first of its perks ends, so the earliest
        // finish time is kept: of 300 and 200 it is 200. A perk without a tracker sets no limit.
        const auto expiry = RequirementUserDataUtils::GetAttributeGroupRequirementExpiryTimerTracker(group);
        if (expiry && (!earliestExpiry || expiry->FinishTime() < earliestExpiry->FinishTime()))
            earliestExpiry = expiry;
    }
    // The tracker is null if no perk has a known end, for example because the subscription covers
    // them. A product that grants none of the listed groups also ends up here, as active without
    // expiry.
    return {.active = true, .expiryTimerTracker = earliestExpiry};
}

std::vector<Reward::Detail>
AbstractProductDetailsExtension::GetCostRewardDetails(const AbstractProductDetails& product) {
    std::vector<Reward::Detail> details;
    // Only local products have a list of costs, so others return an empty result.
    const auto* local = dynamic_cast<const LocalStoreProductDetails*>(&product);
    if (!local)
        return details;
    // A cost of an unsupported type or without details is logged and skipped. The result can
    // therefore be shorter than the list of costs, and its indexes needn't match.
    for (const Ref<Cost>& cost : local->costs) {
        // A cost has a name and an icon, like a reward of the same kind.
        if (const auto detail = ProductRewardUtils::IsTypeSupported(*cost)
                                    ? ICloneableRewardInfoExtensions::GetDetail(*cost)
                                    : std::nullopt)
            details.push_back(*detail);
        else
            Logging::LogError("No Reward Detail for the cost: ({0}, {1})", cost->costType, cost->costId);
    }
    return details;
}

} // namespace Pellory
