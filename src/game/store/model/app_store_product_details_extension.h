#pragma once

#include "game/store/records/product_details.h"

namespace Pellory {

/// What only products that are paid in the app store have.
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

} // namespace Pellory
