#pragma once

#include "runtime/object.h"

#include <optional>
#include <string>

namespace Pellory {

struct AbstractPromoProductDetails;

/// The period in which a local product can't be bought again.
struct ProductInCooldown : Object {
    explicit ProductInCooldown(const AbstractPromoProductDetails& product);

    void UpdateProductInCooldown(std::optional<int64_t> start, std::optional<int64_t> end);
    bool IsCoolDownTimerExpired() const;

    std::string productId;
    int64_t purchaseCooldownStartDate = 0;
    int64_t purchaseCooldownEndDate = 0;
    /// The product's hash from `AbstractProductDetailsExtension::GetHashedProductId`.
    int64_t id;
};

} // namespace Pellory
