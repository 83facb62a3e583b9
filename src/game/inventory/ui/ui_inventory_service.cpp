#include "game/inventory/ui/ui_inventory_service.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/heroes/model/hero_service.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "game/inventory/ui/contextual_inventory_view_populator.h"
#include "game/inventory/ui/rewards/cost_detail_view_populator.h"
#include "game/realm/records/site_type.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/ui/insufficient_resources_populator.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

void PresentCostDetail(const Reward& cost) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewCostDetailPopup,
                                        CostDetailViewPopulator::BuildArgs(cost, true));
}

bool IsOfferedByStore(const Reward& cost) {
    return cost.rewardType != RewardType::RESOURCE && cost.rewardType != RewardType::ENERGY &&
           StoreService::HasStoreProductWithReward(cost);
}

} // namespace

bool UIInventoryService::DisplayViewIfCostUnmet(const Reward& cost, const Completion<>& onUnavailable,
                                                const Completion<>& onBuy, bool dismissViewsUnderneath) {
    if (ICloneableRewardExtensions::CanAfford(cost))
        return false;
    const Ref<Reward> unmet = New<Reward>(cost);
    const Completion<> fallback = onUnavailable ? onUnavailable : Completion<>([unmet] { PresentCostDetail(*unmet); });
    if (IsOfferedByStore(cost))
        ViewManager::Instance().PresentView(
            PelloryViewConstants::Instance().viewInsufficientResourcesPopup,
            InsufficientResourcesPopulator::BuildArgs(unmet, fallback, onBuy, dismissViewsUnderneath));
    else
        fallback();
    return true;
}

bool UIInventoryService::DisplayViewIfCostsUnmet(const std::vector<Ref<Reward>>& costs,
                                                 const Completion<>& onUnavailable, const Completion<>& onBuy,
                                                 bool dismissViewsUnderneath) {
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
    for (const auto& [itemId, amount] : amounts)
        rewards.push_back(New<Reward>(RewardType::ITEM, itemId, amount));
    return rewards;
}

bool UIInventoryService::DisplayViewIfResourceUnmet(ResourceType type, float amount) {
    const int resourceType = static_cast<int>(type);
    const bool isShort = amount > ResourceStore::Instance().GetDisplayedAmount(resourceType);
    if (isShort)
        PresentCostDetail(Reward(RewardType::RESOURCE, resourceType, SaturatingCast<int64_t>(amount)));
    return isShort;
}

bool UIInventoryService::DisplayViewIfResourcesUnmet(float res1, float res2, float res3, float res4) {
    using enum ResourceType;
    return DisplayViewIfResourceUnmet(RES1, res1) || DisplayViewIfResourceUnmet(RES2, res2) ||
           DisplayViewIfResourceUnmet(RES3, res3) || DisplayViewIfResourceUnmet(RES4, res4);
}

bool UIInventoryService::DisplayViewIfEnergyUnmet(Energy::Type type, float requiredAmount) {
    const int energyType = static_cast<int>(type);
    const Ref<UserEnergy> energy = ResourceStore::Instance().userEnergy.Get(energyType);
    if (energy && requiredAmount <= static_cast<float>(UserEnergyExtension::GetDisplayedAmount(*energy)))
        return false;
    PresentContextualInventoryViewForReward(RewardType::ENERGY, energyType, RoundToInt(requiredAmount));
    return true;
}

void UIInventoryService::ConfirmSpeedup(const Ref<AbstractTimerTracker>& timer, const Completion<>& speedUp) {
    const auto price = [timer] { return timer ? timer->GetSpeedupPrice() : 0; };
    const auto priceText = [price] { return LocalizationUtility::FormatDecimal(price(), NameOfNumber::k_KILO); };
    const auto onConfirm = [price, speedUp] {
        if (!DisplayViewIfPointsUnmet(price()))
            speedUp();
    };
    ConfirmationPopupController::Instance().Show(LocalizedString("Confirm"), LocalizedString("Speed up for"), onConfirm,
                                                 LocalizedString("Yes"), LocalizedString("Later"),
                                                 {.imageAsset = BankUtility::GetPointAssetName(),
                                                  .imageDescription = priceText(),
                                                  .type = ConfirmationPopupType::Currency,
                                                  .getImageDescription = priceText});
}

std::string UIInventoryService::GetDangerText(const Reward& unprotected) {
    const auto detail = ICloneableRewardInfoExtensions::GetDetail(unprotected);
    return Format(LocalizedString("{1} {0} in danger!"), detail.value_or(Reward::Detail()).name,
                  LocalizationUtility::FormatDecimal(unprotected.amount));
}

void UIInventoryService::WarnOfDanger(int resourceType) {
    const IRewardDetailFactory& resources = RewardService::GetRewardTypeDetailFactory(RewardType::RESOURCE);
    if (!resources.IsLootable(resourceType) || !UnfoldingService::IsUnfolded(UnfoldingStep::SOLO_PVP_ENCOUNTER))
        return;
    const float cap =
        resources.GetProtectedCap(resourceType, RewardService::GetProtectedCapContext(false, SiteType::USER_CITY),
                                  HeroService::GetDefendingHeroSourceFilterFn());
    const int64_t unprotected = resources.GetOwnedAmount(resourceType, 0) - SaturatingCast<int64_t>(cap);
    if (unprotected > 0)
        PelloryToastManager::Instance().ShowToastToPlayer(
            ToastType::Generic, GetDangerText({RewardType::RESOURCE, resourceType, unprotected}));
}

void UIInventoryService::PresentContextualInventoryViewForReward(RewardType rewardType, int rewardId, int64_t amount) {
    const auto grantingItems = [rewardType, rewardId] {
        std::vector<InventoryItemDatum> entries;
        for (const Ref<CounterUnit>& item : InventoryService::GetItemsGrantingReward(rewardType, rewardId))
            entries.push_back(InventoryItemDatumExtension::FromCounterUnit(*item));
        return entries;
    };
    ViewManager& views = ViewManager::Instance();
    views.PresentView(
        PelloryViewConstants::Instance().viewContextualInventoryPopup,
        ContextualInventoryViewPopulator::PopulateSetupArgs(grantingItems, New<Reward>(rewardType, rewardId, amount)));
    views.DismissAllViewsAboveLayer(PelloryViewConstants::LayerBubbleOver());
}

} // namespace Pellory
