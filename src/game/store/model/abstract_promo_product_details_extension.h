#pragma once

#include "game/store/records/product_details.h"
#include "runtime/date_time.h"

namespace Pellory {

/// Computes the state of a promotion from its dates, its cooldown and its purchase limit. Uses the server's time.
class AbstractPromoProductDetailsExtension {
public:
    using Product = AbstractPromoProductDetails;

    static bool IsBasic(const Product& product);
    static bool IsPromo(const Product& product);
    static bool IsHighlight(const Product& product);
    static bool IsTimedPromo(const Product& product);
    static bool CanHighlightOnViewOrAvailable(const Product& product);
    static bool HasCooldown(const Product& product) { return product.promoPurchaseCooldownSeconds > 0; }
    /// Whether less than a second of the purchase cooldown remains, according to the product's record.
    static bool IsCooldownExpired(const Product& product);
    /// Whether `StoreStore` has a running cooldown for the product. The store has cooldowns only for available local
    /// products.
    static bool IsInCooldown(const Product& product);
    static std::optional<DateTime> GetPromoStartDateTime(const Product& product);
    static std::optional<DateTime> GetPromoEndDateTime(const Product& product);
    /// Whether the promotion hasn't ended yet. Doesn't check whether it has started.
    static bool IsPromoActive(const Product& product);
    /// Returns how many more pieces of the product the player may buy. Null if there is no limit.
    static std::optional<int> AvailableAmount(const Product& product);
    static bool IsMaxAmountPurchased(const Product& product) { return AvailableAmount(product) == 0; }
    /// Whether the product is neither sold out nor past its end date.
    static bool IsOnSale(const Product& product) { return !IsMaxAmountPurchased(product) && IsPromoActive(product); }
    static std::optional<int> GetDisplayTab(const Product& product);
};

} // namespace Pellory
