/*
 * Copies a promo product's cooldown period into a record that can be refreshed in place, and
 * compares its end with the server's clock.
 */
#include "game/store/model/product_in_cooldown.h"

#include "game/core/stores/time_sync_store.h"
#include "game/store/model/abstract_product_details_extension.h"

#include <cmath>

namespace Pellory {

ProductInCooldown::ProductInCooldown(const AbstractPromoProductDetails& product)
    : productId(product.productId), id(AbstractProductDetailsExtension::GetHashedProductId(product)) {
    UpdateProductInCooldown(product.promoPurchaseCooldownStartDate, product.promoPurchaseCooldownEndDate);
}

void ProductInCooldown::UpdateProductInCooldown(std::optional<int64_t> start, std::optional<int64_t> end) {
    // A missing date is stored as 0, and an end of 0 reads as expired.
    purchaseCooldownStartDate = start.value_or(0);
    purchaseCooldownEndDate = end.value_or(0);
}

bool ProductInCooldown::IsCoolDownTimerExpired() const {
    // Rounding up ends the cooldown within its last second: with an end of 100, a server time of
    // 99.2 becomes 100 and counts as expired.
    return std::ceil(TimeSyncStore::Instance().CurrentServerTimestamp()) >= purchaseCooldownEndDate;
}

} // namespace Pellory
