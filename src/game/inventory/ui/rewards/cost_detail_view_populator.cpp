/*
 * Fills the popup about a single cost with its name, description, icon and the amounts required
 * and owned. A caller packs the cost into a list with `BuildArgs`, and `RuntimeSetup` unpacks that
 * list into the fields that the later steps read. `StartRuntimePopulating` then ties `Populate` to
 * the owned amount, so the widget data is rewritten when that amount changes. The "on_get_more"
 * callback leads to the inventory or to the store dialog, depending on the type of the cost.
 */
#include "game/inventory/ui/rewards/cost_detail_view_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {

ListRef CostDetailViewPopulator::BuildArgs(RewardType costType, int costId, int64_t amount, bool fromConsumptionCheck,
                                           bool fromStore) {
    // The order must match the one in which `RuntimeSetup` reads the values.
    return {costType, costId, amount, fromConsumptionCheck, fromStore};
}

ListRef CostDetailViewPopulator::BuildArgs(const ICloneableReward& cost, bool fromConsumptionCheck, bool fromStore) {
    return BuildArgs(cost.GetRewardType(), cost.RewardId(), cost.Amount(), fromConsumptionCheck, fromStore);
}

void CostDetailViewPopulator::Describe(Fields<CostDetailViewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("storeDialog", &CostDetailViewPopulator::storeDialog)
        .Add("notEnoughTitleFormat", &CostDetailViewPopulator::notEnoughTitleFormat);
}

void CostDetailViewPopulator::RuntimeInitialize() {
    AddCallback("on_get_more", &CostDetailViewPopulator::OnGetMore);
}

void CostDetailViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, costType, costId, amount, Optional(hasTriedToPay), Optional(fromStore));
}

void CostDetailViewPopulator::StartRuntimePopulating() {
    // Needs `costType` and `costId` from `RuntimeSetup`, since they select the amount to watch.
    CallNowAndOnChange(&CostDetailViewPopulator::Populate, RewardService::AmountOf(costType, costId));
}

void CostDetailViewPopulator::Populate() {
    const IRewardDetailFactory& factory = RewardService::GetRewardTypeDetailFactory(costType);
    const int64_t ownedAmount = factory.GetOwnedAmount(costId, /*offsetAmount=*/0);
    // A cost without a detail gets empty texts and no background.
    const Reward::Detail detail = factory.GetDetail(costId).value_or(Reward::Detail());
    const std::string whereToGet = factory.GetDisplayProperties(costId).Get("where_to_get");
    // Owning exactly the required amount is enough: with a cost of 500, 500 passes and 499
    // doesn't.
    const bool isEnough = ownedAmount >= amount;
    // As `Populate` runs again on changes, the title returns to the plain name once the player
    // owns enough.
    const bool couldNotPay = hasTriedToPay && !isEnough;
    widgetData["title_text"] =
        couldNotPay ? Format(notEnoughTitleFormat, detail.name, LocalizationUtility::FormatDecimal(amount))
                    : detail.name;
    widgetData["description_text"] = detail.description;
    widgetData["where_to_get_text"] = whereToGet;
    // The views expect true if there is no text about where to get the reward, although the key's name says the
    // opposite.
    widgetData["has_where_to_get"] = whereToGet.empty();
    widgetData["cost_background_address"] = detail.backgroundAssetName;
    widgetData["has_background"] = !detail.backgroundAssetName.empty();
    widgetData["is_store_link_visible"] = !fromStore;
    widgetData["cost_icon_address"] = detail.assetName;
    // Unlike the title, both amounts below are shortened from a thousand on.
    widgetData["cost_require_amount_text"] =
        LocalizationUtility::FormatDecimal(amount, /*shortenFromThisNumber=*/NameOfNumber::k_KILO, /*truncated=*/true);
    widgetData["cost_owned_amount_text"] = LocalizationUtility::FormatDecimal(
        ownedAmount, /*shortenFromThisNumber=*/NameOfNumber::k_KILO, /*truncated=*/true);
    widgetData["is_enough"] = isEnough;
}

void CostDetailViewPopulator::OnGetMore() {
    // Passes on the whole required amount, not just what the player lacks.
    if (costType == RewardType::ENERGY || costType == RewardType::RESOURCE)
        return UIInventoryService::PresentContextualInventoryViewForReward(costType, costId, amount);
    ViewPresentorUtility::PresentViewInFront(storeDialog);
}

const Registration costDetailViewPopulator([](TypeRegistry& types) { types.Add<CostDetailViewPopulator>(); });

} // namespace Pellory
