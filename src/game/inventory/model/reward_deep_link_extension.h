#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct AppStoreProductDetails;
struct RewardDeepLink;

/// The products that a link names and the shop knows. `onlyPurchasable` leaves out those sold out or ended.
class RewardDeepLinkExtension {
public:
    using Products = std::vector<Ref<AppStoreProductDetails>>;

    static Products GetProducts(const RewardDeepLink& link, bool onlyPurchasable);
    static Products GetAdditionalProducts(const RewardDeepLink& link, bool onlyPurchasable);
};

} // namespace Pellory
