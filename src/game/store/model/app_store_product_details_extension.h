#pragma once

#include "game/store/records/product_details.h"

namespace Pellory {

/// Functions for the products that are sold for real money.
class AppStoreProductDetailsExtension {
public:
    using Product = AppStoreProductDetails;

    enum class HighlightLayout { Default, PanelV2, Callout };

    static bool IsBundle(const Product& product);
    /// Returns the amount of `reward` in the product. Ignores the product's `rewardDescriptions`. If the product
    /// doesn't contain the reward, returns 0 for the premium currency, and -1 for anything else.
    static int64_t GetMatchingRewardAmount(const Product& product, const Reward& reward);
    static bool HasEnough(const Product& product, const Reward& reward);
    /// Whether the app store has a price for the product.
    static bool AvailableInStore(const Product& product);
    static bool IsRewardAvailable(const Product& product, const Reward& reward);
    /// Returns everything that the product contains, in this order: premium currency, items, other rewards, and the
    /// product's `rewardDescriptions`. The next function returns the same as reward descriptions.
    static std::vector<Ref<Reward>> AsRewardList(const Product& product);
    static std::vector<Ref<RewardDescription>> AsRewardDescriptionList(const Product& product);
    static bool ShowLocalizedTitle(const Product& product);
};

} // namespace Pellory
