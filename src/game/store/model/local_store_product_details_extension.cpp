/*
 * Decides whether a local product can be bought, how often the player can pay for it, and whether
 * it supplies a wanted reward. The checks build on one another: purchasable adds price and
 * cooldown to availability, and an available reward adds being on sale to having enough.
 */
#include "game/store/model/local_store_product_details_extension.h"

#include "game/common/records/cost.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_description.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/product_reward_utils.h"

#include <algorithm>

namespace Pellory {

bool LocalStoreProductDetailsExtension::IsFree(const Product& product) {
    return CostExtension::IsFree(product.costs);
}

bool LocalStoreProductDetailsExtension::IsAvailable(const Product& product) {
    // A product without a purchase count is never treated as sold out.
    const bool isSoldOut =
        product.promoPurchaseCount && AbstractPromoProductDetailsExtension::IsMaxAmountPurchased(product);
    return (!product.purchaseRequirements || product.purchaseRequirements->AreMet()) && !isSoldOut;
}

bool LocalStoreProductDetailsExtension::IsPurchasable(const Product& product) {
    return IsAvailable(product) && CanAffordProductCost(product) &&
           !AbstractPromoProductDetailsExtension::IsInCooldown(product);
}

// Every cost must be covered for `amount` units. A product without costs passes, since there is
// nothing to fail.
bool LocalStoreProductDetailsExtension::CanAffordProductCost(const Product& product, int64_t amount) {
    return std::ranges::all_of(product.costs, [&](const Ref<Cost>& cost) {
        return ProductRewardUtils::GetOwnedAmount(*cost) >= CostExtension::GetTotal(*cost, amount);
    });
}

// The scarcest cost decides. Owning 250 at a price of 100 and 90 at a price of 50 gives 2 and 1,
// so the result is 1. Costs of zero are skipped, which also avoids dividing by zero, and a product
// with no other costs returns `INT32_MAX`.
int64_t LocalStoreProductDetailsExtension::GetMaxPurchasableCount(const Product& product) {
    int64_t count = INT32_MAX;
    for (const Ref<Cost>& cost : product.costs) {
        if (cost->amount > 0)
            count = std::min(count, ProductRewardUtils::GetOwnedAmount(*cost) / cost->amount);
    }
    return count;
}

// A single description must cover the missing amount by itself; several smaller ones aren't added
// up. One without a `minCount` promises no amount and can't match.
bool LocalStoreProductDetailsExtension::HasEnough(const Product& product, const Reward& reward) {
    return std::ranges::any_of(product.rewardDescriptions, [&](const Ref<RewardDescription>& description) {
        return ProductRewardUtils::IsSameThing(*description, reward) && description->minCount &&
               ProductRewardUtils::CoversMissingAmount(reward, *description->minCount);
    });
}

// Adds up all matching descriptions, in contrast to `HasEnough`, and returns 0 if there are none.
int64_t LocalStoreProductDetailsExtension::GetMatchingRewardAmount(const Product& product, const Reward& reward) {
    int64_t amount = 0;
    for (const Ref<RewardDescription>& description : product.rewardDescriptions) {
        if (ProductRewardUtils::IsSameThing(*description, reward))
            amount += description->minCount.value_or(0);
    }
    return amount;
}

bool LocalStoreProductDetailsExtension::IsRewardAvailable(const Product& product, const Reward& reward) {
    return HasEnough(product, reward) && AbstractPromoProductDetailsExtension::IsOnSale(product);
}

} // namespace Pellory
