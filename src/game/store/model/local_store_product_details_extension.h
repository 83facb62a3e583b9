#pragma once

#include "game/store/records/product_details.h"

namespace Pellory {

/// Functions for the products that are sold for the game's own currencies and items.
class LocalStoreProductDetailsExtension {
public:
    using Product = LocalStoreProductDetails;

    static bool IsFree(const Product& product);
    /// Whether the player meets the purchase requirements and the product isn't sold out.
    static bool IsAvailable(const Product& product);
    static bool IsPurchasable(const Product& product);
    static bool CanAffordProductCost(const Product& product, int64_t amount = 1);
    /// Returns how many of this product the player can pay for.
    static int64_t GetMaxPurchasableCount(const Product& product);
    static bool HasEnough(const Product& product, const Reward& reward);
    static int64_t GetMatchingRewardAmount(const Product& product, const Reward& reward);
    static bool IsRewardAvailable(const Product& product, const Reward& reward);
};

} // namespace Pellory
