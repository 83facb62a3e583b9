#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct AppStoreProductDetails;
struct RewardDeepLink;

/// Returns the products in the shop that a deep link names. If `onlyPurchasable` is set, leaves out products that are
/// sold out or no longer on sale.
class RewardDeepLinkExtension {
public:
    using Products = std::vector<Ref<AppStoreProductDetails>>;

    static Products GetProducts(const RewardDeepLink& link, bool onlyPurchasable);
    static Products GetAdditionalProducts(const RewardDeepLink& link, bool onlyPurchasable);
};

} // namespace Pellory
