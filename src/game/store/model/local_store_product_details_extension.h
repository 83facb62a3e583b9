#pragma once

#include "game/store/records/product_details.h"

namespace Pellory {

/// What only products that are paid with the game's own goods have.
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

} // namespace Pellory
