#pragma once

#include "engine/assets/asset.h"
#include "foundation/ui/actionable_button_state_handler.h"

namespace Pellory {

struct Cost;

/// Why a product cannot be bought. The first that holds is the one that the player hears of.
NAMED_ENUM(ProductNotBuyableState, BUYING_IN_PROGRESS, PRODUCT_NOT_AVAILABLE, MAX_PURCHASE_REACHED, PROMO_ENDED, IN_COOLDOWN, PREREQUISITES_NOT_MET, NOT_ENOUGH_COSTS, PRODUCT_LOADING);

/// What the player is told of each reason.
struct NotBuyableStateConfig : Asset {
    std::vector<NotActionableStateError<ProductNotBuyableState>> states;

    static void Describe(Fields<NotBuyableStateConfig>& fields);
};

/// Keeps the reasons that block one product's buy button.
class ProductNotBuyableStateHandler : public ActionableButtonStateHandler<ProductNotBuyableState> {
public:
    using NotBuyableStateError = StateError;
    using ActionableButtonStateHandler::ActionableButtonStateHandler;

    /// Whether the tap was blocked; then the player has been told why, or offered what is lacking of the costs.
    bool OnActionableButtonClick(const std::vector<Ref<Cost>>& localCosts, int64_t buyAmount) const;
};

} // namespace Pellory
