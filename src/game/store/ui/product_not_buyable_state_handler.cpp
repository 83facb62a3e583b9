#include "game/store/ui/product_not_buyable_state_handler.h"

#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/cost.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/inventory/ui/rewards/cost_detail_view_populator.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/store/model/product_reward_utils.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Returns what the player has to pay for `buyAmount` pieces, in the form that `DisplayViewIfCostUnmet` needs.
std::vector<Ref<Reward>> TotalCostsAsRewards(const std::vector<Ref<Cost>>& costs, int64_t buyAmount) {
    std::vector<Ref<Reward>> total;
    for (const Ref<Cost>& cost : costs) {
        // Leave out types that this client doesn't support.
        if (ProductRewardUtils::IsTypeSupported(*cost))
            total.push_back(New<Reward>(cost->costType, cost->costId, CostExtension::GetTotal(*cost, buyAmount)));
    }
    // A cost can be a proxy, which stands for different things at different times.
    return RewardService::ResolveRewards(total);
}

/// Opens a view about the first currency or item that the player lacks for the costs. Returns false if they can pay
/// everything.
bool OfferWhatIsLacking(const std::vector<Ref<Cost>>& costs, int64_t buyAmount) {
    return std::ranges::any_of(TotalCostsAsRewards(costs, buyAmount), [](const Ref<Reward>& cost) {
        // Runs if no product is offered for this cost. `fromConsumptionCheck` lets the title say that the player has
        // too little.
        const auto showCostDetails = [cost] {
            ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewCostDetailPopup,
                                                CostDetailViewPopulator::BuildArgs(*cost, /*fromConsumptionCheck=*/true,
                                                                                   /*fromStore=*/true));
        };
        return UIInventoryService::DisplayViewIfCostUnmet(*cost, /*onUnavailable=*/showCostDetails);
    });
}

} // namespace

void NotBuyableStateConfig::Describe(Fields<NotBuyableStateConfig>& fields) {
    fields.Add("states", &NotBuyableStateConfig::states);
}

bool ProductNotBuyableStateHandler::OnActionableButtonClick(const std::vector<Ref<Cost>>& localCosts,
                                                            int64_t buyAmount) const {
    const std::optional<NotBuyableStateError> error = GetError();
    // If nothing prevents the purchase, the caller goes on.
    if (!error)
        return false;
    const bool isOffered =
        error->state == ProductNotBuyableState::NOT_ENOUGH_COSTS && OfferWhatIsLacking(localCosts, buyAmount);
    if (!isOffered)
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::StorePurchaseError, error->errorMessage);
    return true;
}

const Registration productNotBuyableStateHandler([](TypeRegistry& types) { types.Add<NotBuyableStateConfig>(); });

} // namespace Pellory
