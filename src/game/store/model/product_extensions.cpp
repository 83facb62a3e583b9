/*
 * Answers questions about products for the rest of the store: what they contain, whether they are
 * new, running, on cooldown or affordable, and how to present them. The general functions take the
 * base type and use `dynamic_cast` to reach what only promotions, local products or app-store
 * products have. They hold no state of their own; the store's dictionaries, the configuration and
 * the server clock supply the rest, so the same product can give a different answer later.
 * App-store contents are spread over points, items, app items and descriptions, which two
 * functions merge into one list.
 */
#include "game/store/model/product_extensions.h"

#include "foundation/localization/localization_service.h"
#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/home/model/city_service.h"
#include "game/realm/model/realm_attribute_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using Promo = AbstractPromoProductDetailsExtension;
using HighlightType = AbstractPromoProductDetails::HighlightType;
using ProductType = AbstractProductDetails::StoreProductType;

// Dates in the catalogue are compared with the server's clock, so changing the device's clock
// isn't meant to move a promotion.
double Now() {
    return TimeSyncStore::Instance().CurrentServerTimestamp();
}

// The catalogue may name kinds of reward that this client does not know.
bool IsKnown(const ICloneableRewardInfo& reward) {
    return RewardService::HasDetailFactory(reward.GetRewardType());
}

// An unknown kind of reward counts as not owned, and the check keeps such a reward from reaching
// `GetOwnedAmount`.
int64_t Owned(const ICloneableRewardInfo& reward) {
    return IsKnown(reward) ? ICloneableRewardInfoExtensions::GetOwnedAmount(reward) : 0;
}

// Tests whether the offer closes the gap between what is wanted and what is owned. If 100 are
// wanted and 30 owned, 70 is enough. When the player already owns enough, the gap is zero or
// negative and even an offer of 0 passes.
bool MakesUpFor(const Reward& wanted, int64_t offered) {
    return offered >= wanted.amount - Owned(wanted);
}

bool IsSameThing(const ICloneableRewardInfo& a, const ICloneableRewardInfo& b) {
    return a.GetRewardType() == b.GetRewardType() && a.RewardId() == b.RewardId();
}

std::optional<DateTime> ToDateTime(std::optional<int> timestamp) {
    return timestamp ? std::optional(DateTime::FromUnixSeconds(*timestamp)) : std::nullopt;
}

// A priority of 0 and an index past the end both mean that no order was given, so the list may be
// shorter than the items it belongs to.
std::optional<int> PriorityAt(const std::vector<int>& priorities, size_t index) {
    return index < priorities.size() && priorities[index] != 0 ? std::optional(priorities[index]) : std::nullopt;
}

} // namespace

bool AbstractProductDetailsExtension::IsLocalProduct(const Ref<AbstractProductDetails>& product) {
    return product.Is<LocalStoreProductDetails>();
}

int AbstractProductDetailsExtension::GetHashedProductId(const AbstractProductDetails& product) {
    return StoreStore::Instance().HashProductId(product);
}

// The two kinds of product judge this differently, as an app-store product must also be offered by
// the platform's store. A product of neither kind is never available.
bool AbstractProductDetailsExtension::IsRewardAvailable(const AbstractProductDetails& product, const Reward& reward) {
    if (const auto* local = dynamic_cast<const LocalStoreProductDetails*>(&product))
        return LocalStoreProductDetailsExtension::IsRewardAvailable(*local, reward);
    const auto* iap = dynamic_cast<const AppStoreProductDetails*>(&product);
    return iap && AppStoreProductDetailsExtension::IsRewardAvailable(*iap, reward);
}

// Basic products can carry a badge at any time. A promotion needs a start date and must be
// running, with both ends included: for 1000 to 2000, the times 1000 and 2000 both count. Other
// product types never get one.
bool AbstractProductDetailsExtension::IsBadgeableProduct(const AbstractProductDetails& product, double now) {
    const auto* promo = dynamic_cast<const AbstractPromoProductDetails*>(&product);
    if (!promo)
        return false;
    if (Promo::IsBasic(*promo))
        return true;
    return Promo::IsPromo(*promo) && promo->promoStartDate && now >= *promo->promoStartDate &&
           (!promo->promoEndDate || now <= *promo->promoEndDate);
}

// For a basic product, any positive date counts as seen. A promotion must have been seen since its
// start, so one that starts at 1000 is unseen with date 900 and seen with 1000. Giving it a later
// start date thus makes it new again.
bool AbstractProductDetailsExtension::Seen(const AbstractProductDetails& product, int lastSeenDate) {
    const auto* promo = dynamic_cast<const AbstractPromoProductDetails*>(&product);
    if (!promo)
        return false;
    return Promo::IsBasic(*promo) ? lastSeenDate > 0 : promo->promoStartDate && lastSeenDate >= *promo->promoStartDate;
}

bool AbstractProductDetailsExtension::IsSubscription(const AbstractProductDetails& product) {
    return product.productId == ConfigStore::Config().secondBuilderProductId;
}

std::vector<int> AbstractProductDetailsExtension::AsUnlockHeroTypeList(const AbstractProductDetails& product) {
    std::vector<int> heroTypes;
    for (const Ref<RewardDescription>& description : product.rewardDescriptions) {
        if (description->rewardType == RewardType::HERO_GRANT)
            heroTypes.push_back(description->rewardAssetId);
    }
    return heroTypes;
}

std::vector<Ref<RewardDescription>>
AbstractProductDetailsExtension::GetDeliverableRewardDescriptions(const AbstractProductDetails& product) {
    std::vector<Ref<RewardDescription>> deliverable;
    for (const Ref<RewardDescription>& description : product.rewardDescriptions) {
        // This kind is reported as a mistake in the catalogue and left out, whereas an unknown or
        // hidden reward below is skipped silently.
        if (description->rewardType == RewardType::ROLL) {
            // Testing `IsKnown` first keeps unknown kinds away from `ShouldDisplay`.
            Logging::LogError("{0} products has a product ({1}) with unsupported reward_type ({2})",
                              dynamic_cast<const LocalStoreProductDetails*>(&product) ? "Local Store" : "IAP",
                              product.productId, description->rewardType);
        } else if (IsKnown(*description) && ICloneableRewardInfoExtensions::ShouldDisplay(*description)) {
            deliverable.push_back(description);
        }
    }
    Sort(deliverable, RewardDescriptionComparer(true));
    return deliverable;
}

// Each check covers one kind of extra slot, and a single refusal hides the product.
bool AbstractProductDetailsExtension::ShouldShowProduct(const AbstractProductDetails& product) {
    return CityService::ShouldShowExtraConstructionSlotProduct(product) &&
           RequirementUserDataUtils::ShouldShowExtraResearchSlotProduct(product) &&
           RealmAttributeUtils::ShouldShowExtraMarchSlotProduct(product);
}

auto AbstractProductDetailsExtension::GetRewardLayout(const AbstractProductDetails& product) -> ProductRewardLayout {
    return product.style.Get("reward_layout").AsOr(ProductRewardLayout::LIST);
}

// Points count as one entry however many there are, because the comparison adds 0 or 1. Two
// descriptions, 500 points, three items and one app item give 2 + 1 + 3 + 1 = 7.
int AbstractProductDetailsExtension::GetRewardCount(const AbstractProductDetails& product) {
    size_t count = product.rewardDescriptions.size();
    if (const auto* iap = dynamic_cast<const AppStoreProductDetails*>(&product))
        count += (iap->productPoints > 0) + iap->productItemList.size() + iap->productAppItemList.size();
    return static_cast<int>(count);
}

bool AbstractProductDetailsExtension::HasStyleFlag(const AbstractProductDetails& product, std::string_view key) {
    return product.style.Get(key).AsOr(false);
}

// The state is active only if every VIP attribute group that the product grants is in effect; the
// first one that isn't ends the search. The tracker returned is the one that finishes first, so of
// the finish times 500 and 300 it is the one with 300. It is null if nothing expires, and a
// product that grants none of the groups also returns true with a null tracker.
auto AbstractProductDetailsExtension::GetVipState(const AbstractProductDetails& product) -> VipState {
    Ref<AbstractTimerTracker> earliest;
    for (const char* group : VIP_PRODUCT_ATTRIBUTE_GROUP_NAMES) {
        if (!StoreService::DoesProductGrantAttributeGroup(product, group))
            continue;
        if (AttributeService::Query(group) <= 0)
            return {false, nullptr};
        // An active subscription adds no expiry, so its groups don't take part in the search for
        // the earliest one.
        if (StoreStore::Instance().HasActiveSubscription(product.productId))
            continue;
        const auto tracker = RequirementUserDataUtils::GetAttributeGroupRequirementExpiryTimerTracker(group);
        if (tracker && (!earliest || tracker->FinishTime() < earliest->FinishTime()))
            earliest = tracker;
    }
    return {true, earliest};
}

std::vector<Reward::Detail>
AbstractProductDetailsExtension::GetCostRewardDetails(const AbstractProductDetails& product) {
    std::vector<Reward::Detail> details;
    const auto* local = dynamic_cast<const LocalStoreProductDetails*>(&product);
    if (!local)
        return details;
    for (const Ref<Cost>& cost : local->costs) {
        // A cost without a detail is logged and skipped, so the result can be shorter than the
        // list of costs.
        if (const auto detail = IsKnown(*cost) ? ICloneableRewardInfoExtensions::GetDetail(*cost) : std::nullopt)
            details.push_back(*detail);
        else
            Logging::LogError("No Reward Detail for the cost: ({0}, {1})", cost->costType, cost->costId);
    }
    return details;
}

bool Promo::IsBasic(const Product& product) {
    return product.productType == ProductType::BASIC;
}

bool Promo::IsPromo(const Product& product) {
    return product.productType == ProductType::PROMO || product.productType == ProductType::PROMO_MARKET;
}

// Timed promotions are left out although they have a highlight type, so a product is never both.
bool Promo::IsHighlight(const Product& product) {
    return product.highlightType != HighlightType::NONE && !IsTimedPromo(product);
}

bool Promo::IsTimedPromo(const Product& product) {
    return product.highlightType == HighlightType::ON_PREREQUISITE_MET;
}

bool Promo::CanHighlightOnViewOrAvailable(const Product& product) {
    return product.highlightType == HighlightType::ON_VIEWABLE_AND_ON_AVAILABLE && HasCooldown(product);
}

// Less than one second left already counts as expired: with an end at 1000, the time 999.5 passes
// and 999 doesn't. A missing end date is read as 0 and so counts as expired.
bool Promo::IsCooldownExpired(const Product& product) {
    return product.promoPurchaseCooldownEndDate.value_or(0) - Now() < 1;
}

// Relies on the store's cooldown dictionary and not on the date in the product, so the answer
// follows the entry that the cooldown timer uses.
bool Promo::IsInCooldown(const Product& product) {
    StoreStore& store = StoreStore::Instance();
    const auto cooldown = store.purchasableProductsInCooldownByHashedProductIds.Get(store.HashProductId(product));
    return cooldown && !cooldown->IsCoolDownTimerExpired();
}

std::optional<DateTime> Promo::GetPromoStartDateTime(const Product& product) {
    return ToDateTime(product.promoStartDate);
}

std::optional<DateTime> Promo::GetPromoEndDateTime(const Product& product) {
    return ToDateTime(product.promoEndDate);
}

// Looks only at the end, so a promotion that hasn't started yet also counts as active. The end
// itself is excluded: at 2000, one that ends at 2000 is over.
bool Promo::IsPromoActive(const Product& product) {
    return !product.promoEndDate || Now() < *product.promoEndDate;
}

// No value means that there is no limit, which callers must tell apart from 0, meaning none left.
// More purchases than the limit, such as 7 of 5, also give 0.
std::optional<int> Promo::AvailableAmount(const Product& product) {
    if (!product.promoMaxPurchaseCount)
        return std::nullopt;
    const int64_t limit = *product.promoMaxPurchaseCount;
    return std::max(0, SaturatingCast<int>(limit - product.promoPurchaseCount.value_or(0)));
}

// Without a value if the product's sorting category isn't known to `StoreService`.
std::optional<int> Promo::GetDisplayTab(const Product& product) {
    const Ref<StoreSortingCategory> category = StoreService::GetCategoryInfo(product.sortingCategory);
    return category ? std::optional(category->displayTab) : std::nullopt;
}

bool AppStoreProductDetailsExtension::IsBundle(const Product& product) {
    return !product.productAppItemList.empty() || !product.productItemList.empty();
}

// Returns the first match, looking at app items before items, and doesn't add matches up. The
// result -1 means that the product doesn't contain the reward. For premium currency the points are
// returned directly, so there the missing case is 0.
int64_t AppStoreProductDetailsExtension::GetMatchingRewardAmount(const Product& product, const Reward& reward) {
    if (reward.rewardType == RewardType::PREMIUM)
        return product.productPoints;
    for (const Ref<Product::AppItem>& appItem : product.productAppItemList) {
        if (appItem->itemData && IsSameThing(*appItem->itemData, reward))
            return appItem->itemData->amount;
    }
    for (const Ref<Product::Item>& item : product.productItemList) {
        if (reward.rewardType == RewardType::ITEM && item->itemId == reward.rewardId)
            return item->itemCount;
    }
    return -1;
}

bool AppStoreProductDetailsExtension::HasEnough(const Product& product, const Reward& reward) {
    const int64_t offered = GetMatchingRewardAmount(product, reward);
    // The first test is needed because -1 could pass the second: with 100 wanted and 150 owned the
    // gap is -50, and -1 is larger than that.
    return offered > 0 && MakesUpFor(reward, offered);
}

bool AppStoreProductDetailsExtension::AvailableInStore(const Product& product) {
    return StoreStore::Instance().nativeProducts.Contains(product.productId);
}

bool AppStoreProductDetailsExtension::IsRewardAvailable(const Product& product, const Reward& reward) {
    return HasEnough(product, reward) && Promo::IsOnSale(product) && AvailableInStore(product);
}

// Merges the four sources in a fixed order: points, items, app items, descriptions. App items
// without data are skipped. The others are added by reference, so changing such a reward in the
// result also changes the product.
std::vector<Ref<Reward>> AppStoreProductDetailsExtension::AsRewardList(const Product& product) {
    std::vector<Ref<Reward>> rewards;
    if (product.productPoints > 0)
        rewards.push_back(New<Reward>(RewardType::PREMIUM, 0, product.productPoints));
    for (const Ref<Product::Item>& item : product.productItemList)
        rewards.push_back(New<Reward>(RewardType::ITEM, item->itemId, item->itemCount));
    for (const Ref<Product::AppItem>& appItem : product.productAppItemList) {
        if (appItem->itemData)
            rewards.push_back(appItem->itemData);
    }
    for (const Ref<RewardDescription>& description : product.rewardDescriptions)
        rewards.push_back(description->ToReward());
    return rewards;
}

// Uses the same order of sources as `AsRewardList`, but records a `sortOrder` for each entry that
// it creates. The list isn't sorted here, so a caller that wants the catalogue's priorities must
// sort it. The product's own descriptions go in last with the order they already have.
std::vector<Ref<RewardDescription>> AppStoreProductDetailsExtension::AsRewardDescriptionList(const Product& product) {
    std::vector<Ref<RewardDescription>> descriptions;
    const auto describe = [&](const Reward& reward, std::optional<int> sortOrder) {
        descriptions.push_back(ICloneableRewardExtensions::AsRewardDescription(reward));
        descriptions.back()->sortOrder = sortOrder;
    };
    if (product.productPoints > 0)
        describe({RewardType::PREMIUM, 1, product.productPoints}, product.pointsPriority);
    for (size_t i = 0; i < product.productItemList.size(); ++i) {
        const Product::Item& item = *product.productItemList[i];
        describe({RewardType::ITEM, item.itemId, item.itemCount}, PriorityAt(product.itemListPriority, i));
    }
    for (size_t i = 0; i < product.productAppItemList.size(); ++i) {
        // The index advances past app items without data as well, so the priorities stay lined up:
        // if item 0 is skipped, item 1 still gets the priority at position 1.
        if (const Ref<Reward>& reward = product.productAppItemList[i]->itemData)
            describe(*reward, PriorityAt(product.appItemListPriority, i));
    }
    descriptions.insert(descriptions.end(), product.rewardDescriptions.begin(), product.rewardDescriptions.end());
    return descriptions;
}

// Needs both a working localization and a background without text in the product's style;
// otherwise no separate title is drawn over the picture.
bool AppStoreProductDetailsExtension::ShowLocalizedTitle(const Product& product) {
    return LocalizationService::IsEnabled() && !product.style.Get("textless_background").AsOr<std::string>().empty();
}

bool LocalStoreProductDetailsExtension::IsFree(const Product& product) {
    return CostExtension::IsFree(product.costs);
}

// Being sold out matters only when a purchase count is present, and missing requirements count as
// met.
bool LocalStoreProductDetailsExtension::IsAvailable(const Product& product) {
    const bool isSoldOut = product.promoPurchaseCount && Promo::IsMaxAmountPurchased(product);
    return (!product.purchaseRequirements || product.purchaseRequirements->AreMet()) && !isSoldOut;
}

bool LocalStoreProductDetailsExtension::IsPurchasable(const Product& product) {
    return IsAvailable(product) && CanAffordProductCost(product) && !Promo::IsInCooldown(product);
}

// Each cost is tested on its own, and an empty list passes. A cost of an unknown kind counts as 0
// owned, so any positive price in it makes the product unaffordable.
bool LocalStoreProductDetailsExtension::CanAffordProductCost(const Product& product, int64_t amount) {
    return std::ranges::all_of(
        product.costs, [&](const Ref<Cost>& cost) { return Owned(*cost) >= WrappingMultiply(amount, cost->amount); });
}

int64_t LocalStoreProductDetailsExtension::GetMaxPurchasableCount(const Product& product) {
    int count = INT32_MAX;
    for (const Ref<Cost>& cost : product.costs) {
        if (cost->amount != 0)
            count = std::min(count, FloorToInt(static_cast<float>(Owned(*cost)) / static_cast<float>(cost->amount)));
    }
    return count;
}

// One matching description has to close the gap alone. Two that grant 40 each don't satisfy a gap
// of 70, although `GetMatchingRewardAmount` reports 80 for them.
bool LocalStoreProductDetailsExtension::HasEnough(const Product& product, const Reward& reward) {
    return std::ranges::any_of(product.rewardDescriptions, [&](const Ref<RewardDescription>& description) {
        return IsSameThing(*description, reward) && description->minCount && MakesUpFor(reward, *description->minCount);
    });
}

int64_t LocalStoreProductDetailsExtension::GetMatchingRewardAmount(const Product& product, const Reward& reward) {
    int64_t amount = 0;
    for (const Ref<RewardDescription>& description : product.rewardDescriptions) {
        if (IsSameThing(*description, reward))
            amount += description->minCount.value_or(0);
    }
    return amount;
}

bool LocalStoreProductDetailsExtension::IsRewardAvailable(const Product& product, const Reward& reward) {
    return HasEnough(product, reward) && Promo::IsOnSale(product);
}

// The expiry moment itself no longer counts as active.
bool UserSubscriptionExtension::IsActive(const UserSubscription& subscription) {
    return Now() < subscription.expiryDate;
}

} // namespace Pellory
