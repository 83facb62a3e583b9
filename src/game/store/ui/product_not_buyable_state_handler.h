#pragma once

#include "engine/assets/asset.h"
#include "foundation/ui/actionable_button_state_handler.h"

namespace Pellory {

struct Cost;

/// The reasons why a product can't be bought. If several apply, the player is told the first of them.
NAMED_ENUM(ProductNotBuyableState, BUYING_IN_PROGRESS, PRODUCT_NOT_AVAILABLE, MAX_PURCHASE_REACHED, PROMO_ENDED, IN_COOLDOWN, PREREQUISITES_NOT_MET, NOT_ENOUGH_COSTS, PRODUCT_LOADING);

/// The messages that tell the player why a product can't be bought.
struct NotBuyableStateConfig : Asset {
    std::vector<NotActionableStateError<ProductNotBuyableState>> states;

    static void Describe(Fields<NotBuyableStateConfig>& fields);
};

/// Keeps track of the reasons why the buy button of one product can't be used now.
class ProductNotBuyableStateHandler : public ActionableButtonStateHandler<ProductNotBuyableState> {
public:
    using NotBuyableStateError = StateError;
    using ActionableButtonStateHandler::ActionableButtonStateHandler;

    /// Tells the player why the product can't be bought now, or helps them to get what they lack for the costs. Returns
    /// false if nothing prevents the purchase.
    bool OnActionableButtonClick(const std::vector<Ref<Cost>>& localCosts, int64_t buyAmount) const;
};

} // namespace Pellory
