/*
 * Checks whether the player can pay a cost and, if not, opens a view that deals with the shortage.
 * The checks return true when something is lacking, so a caller goes on with its action only after
 * false. Checks for lists, points and counter units all end in the check for a single cost, which
 * chooses between the store popup and a fallback. Resources and energy also have checks of their
 * own, which compare with the displayed amounts. The confirmation for speeding up a timer uses the
 * points check before it runs the action.
 */
#include "game/inventory/ui/ui_inventory_service.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "game/inventory/ui/contextual_inventory_view_populator.h"
#include "game/inventory/ui/rewards/cost_detail_view_populator.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/ui/insufficient_resources_populator.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

void PresentCostDetail(const Reward& cost) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewCostDetailPopup,
                                        CostDetailViewPopulator::BuildArgs(cost, /*fromConsumptionCheck=*/true));
}

// Resources and energy are ruled out before the store is asked, so a product containing them makes
// no difference here.
bool IsOfferedByStore(const Reward& cost) {
    return cost.rewardType != RewardType::RESOURCE && cost.rewardType != RewardType::ENERGY &&
           StoreService::HasStoreProductWithReward(cost);
}

} // namespace

// Returns true whenever the cost can't be paid, even if `onUnavailable` was given and opens no
// view itself.
bool UIInventoryService::DisplayViewIfCostUnmet(const Reward& cost, const Completion<>& onUnavailable,
                                                const Completion<>& onBuy, bool dismissViewsUnderneath) {
    if (ICloneableRewardExtensions::CanAfford(cost))
        return false;
    // The callbacks can run after this method has returned, when `cost` may no longer exist:
    // `DisplayViewIfPointsUnmet` passes a temporary. They therefore share this copy.
    const Ref<Reward> unaffordableCost = New<Reward>(cost);
    // Runs if `IsOfferedByStore` returns false, as it always does for resources and energy.
    // `viewInsufficientResourcesPopup` also runs it if it finds no product.
    const Completion<> onNoProduct =
        onUnavailable ? onUnavailable : Completion<>([unaffordableCost] { PresentCostDetail(*unaffordableCost); });
    if (IsOfferedByStore(cost))
        ViewManager::Instance().PresentView(
            PelloryViewConstants::Instance().viewInsufficientResourcesPopup,
            InsufficientResourcesPopulator::BuildArgs(unaffordableCost, onNoProduct, onBuy, dismissViewsUnderneath));
    else
        onNoProduct();
    return true;
}

bool UIInventoryService::DisplayViewIfCostsUnmet(const std::vector<Ref<Reward>>& costs,
                                                 const Completion<>& onUnavailable, const Completion<>& onBuy,
                                                 bool dismissViewsUnderneath) {
    // Stops at the first cost that can't be paid, so that one call doesn't open a popup for each
    // missing cost. An empty list returns false.
    return std::ranges::any_of(RewardService::ResolveRewards(costs), [&](const Ref<Reward>& cost) {
        return DisplayViewIfCostUnmet(*cost, onUnavailable, onBuy, dismissViewsUnderneath);
    });
}

bool UIInventoryService::DisplayViewIfPointsUnmet(int64_t cost, const Completion<>& onUnavailable) {
    return DisplayViewIfCostUnmet(Reward(RewardType::PREMIUM, 1, cost), onUnavailable);
}

bool UIInventoryService::DisplayViewIfCounterUnitsUnmet(const Dictionary<int, int64_t>& amounts) {
    return DisplayViewIfCostsUnmet(ConvertCounterUnitAmountMapToRewards(amounts));
}

std::vector<Ref<Reward>>
UIInventoryService::ConvertCounterUnitAmountMapToRewards(const Dictionary<int, int64_t>& amounts) {
    std::vector<Ref<Reward>> rewards;
    // Each entry becomes one reward: item 7 with amount 3 gives an `ITEM` reward with id 7 and
    // amount 3. An empty dictionary gives an empty list, which counts as paid for.
    for (const auto& [itemId, amount] : amounts)
        rewards.push_back(New<Reward>(RewardType::ITEM, itemId, amount));
    return rewards;
}

bool UIInventoryService::DisplayViewIfResourceUnmet(ResourceType type, int64_t amount) {
    const int resourceType = static_cast<int>(type);
    // Having exactly the amount is enough: with 500 displayed, a cost of 500 passes and 501 opens
    // the cost details.
    const bool isShort = static_cast<double>(amount) > ResourceStore::Instance().GetDisplayedAmount(resourceType);
    if (isShort)
        PresentCostDetail(Reward(RewardType::RESOURCE, resourceType, amount));
    return isShort;
}

bool UIInventoryService::DisplayViewIfResourcesUnmet(int64_t res1, int64_t res2, int64_t res3, int64_t res4) {
    using enum ResourceType;
    // The order decides which shortage the player sees: if the first and third resources are both
    // short, only the details of the first open.
    return DisplayViewIfResourceUnmet(RES1, res1) || DisplayViewIfResourceUnmet(RES2, res2) ||
           DisplayViewIfResourceUnmet(RES3, res3) || DisplayViewIfResourceUnmet(RES4, res4);
}

bool UIInventoryService::DisplayViewIfEnergyUnmet(Energy::Type type, float requiredAmount) {
    const int energyType = static_cast<int>(type);
    const Ref<UserEnergy> energy = ResourceStore::Instance().userEnergy.Get(energyType);
    // Without an energy record the requirement counts as unmet, whatever the amount.
    if (energy && requiredAmount <= static_cast<float>(UserEnergyExtension::GetDisplayedAmount(*energy)))
        return false;
    // Only the amount handed to the popup is rounded; the comparison above uses the exact value. A
    // requirement of 4.6 is unmet at 4 and is passed on as 5.
    PresentContextualInventoryViewForReward(RewardType::ENERGY, energyType, RoundToInt(requiredAmount));
    return true;
}

void UIInventoryService::ConfirmSpeedup(const Ref<AbstractTimerTracker>& timer, const Completion<>& speedUp) {
    if (!timer || !timer->IsOngoing())
        return;
    // The finish time is stored once, when the dialog opens, so each later call compares against
    // the same value.
    const auto currentPriceText = [timer, finishTimeAtStart = timer->FinishTime()]() -> std::optional<std::string> {
        // The dialog calls this every second, and closes when it returns null: if the timer has ended, or if `timer`
        // already tracks the next timer with the same id. Such a timer is recognised by its later end.
        if (!timer->IsOngoing() || timer->FinishTime() > finishTimeAtStart)
            return std::nullopt;
        return LocalizationUtility::FormatDecimal(timer->GetSpeedupPrice(),
                                                  /*shortenFromThisNumber=*/NameOfNumber::k_KILO);
    };
    // Reads the price again at confirmation, since it may differ from the one at opening. If the
    // points don't suffice, the check opens its own view and `speedUp` doesn't run.
    const auto onConfirm = [timer, speedUp] {
        if (!DisplayViewIfPointsUnmet(timer->GetSpeedupPrice()))
            speedUp();
    };
    ConfirmationPopupController::Instance().Show(LocalizedString("Confirm"), LocalizedString("Speed up for"), onConfirm,
                                                 LocalizedString("Yes"), LocalizedString("Later"),
                                                 {.imageAsset = BankUtility::GetPointAssetName(),
                                                  .type = ConfirmationPopupType::Currency,
                                                  .getImageDescription = currentPriceText});
}

void UIInventoryService::PresentContextualInventoryViewForReward(RewardType rewardType, int rewardId, int64_t amount,
                                                                 bool needsCertainAmount) {
    // The view receives this function instead of a finished list, so the items are looked up when
    // it is called. It captures the type and id by value and stays valid after this method
    // returns.
    const auto findGrantingItems = [rewardType, rewardId] {
        std::vector<InventoryItemDatum> entries;
        for (const Ref<CounterUnit>& item : InventoryService::GetItemsGrantingReward(rewardType, rewardId))
            entries.push_back(InventoryItemDatumExtension::FromCounterUnit(*item));
        return entries;
    };
    ViewManager& views = ViewManager::Instance();
    views.PresentView(PelloryViewConstants::Instance().viewContextualInventoryPopup,
                      ContextualInventoryViewPopulator::PopulateSetupArgs(
                          findGrantingItems, New<Reward>(rewardType, rewardId, amount),
                          /*requestingButtonTransform=*/nullptr, needsCertainAmount));
    // Closes the details of a cost, from which the player may have come. They are in the layer "cost", which is above
    // `LayerBubbleOver`.
    views.DismissAllViewsAboveLayer(PelloryViewConstants::LayerBubbleOver());
}

} // namespace Pellory
