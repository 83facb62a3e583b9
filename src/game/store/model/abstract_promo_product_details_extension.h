#pragma once

#include "game/store/records/product_details.h"
#include "runtime/date_time.h"

namespace Pellory {

/// How a product is promoted: its dates, cooldown and limits, by the server's clock.
class AbstractPromoProductDetailsExtension {
public:
    using Product = AbstractPromoProductDetails;

    static bool IsBasic(const Product& product);
    static bool IsPromo(const Product& product);
    static bool IsHighlight(const Product& product);
    static bool IsTimedPromo(const Product& product);
    static bool CanHighlightOnViewOrAvailable(const Product& product);
    static bool HasCooldown(const Product& product) { return product.promoPurchaseCooldownSeconds > 0; }
    /// By the record: less than a second remains.
    static bool IsCooldownExpired(const Product& product);
    /// By the store, which keeps cooldowns only for available local products.
    static bool IsInCooldown(const Product& product);
    static std::optional<DateTime> GetPromoStartDateTime(const Product& product);
    static std::optional<DateTime> GetPromoEndDateTime(const Product& product);
    /// It has not ended; it need not have started.
    static bool IsPromoActive(const Product& product);
    /// Nothing without a limit, and never negative.
    static std::optional<int> AvailableAmount(const Product& product);
    static bool IsMaxAmountPurchased(const Product& product) { return AvailableAmount(product) == 0; }
    /// Neither sold out nor ended.
    static bool IsOnSale(const Product& product) { return !IsMaxAmountPurchased(product) && IsPromoActive(product); }
    static std::optional<int> GetDisplayTab(const Product& product);
};

} // namespace Pellory
