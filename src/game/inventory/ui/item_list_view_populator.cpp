/*
 * Carries out what views listing items have in common: routing the cells' buttons to the subclass,
 * confirming a purchase and announcing a result. `BuyOneWithConfirmation` opens a popup whose
 * confirmation buys one piece with points, and the purchase reports back through the subclass's
 * `OnPurchased`. `AnnounceAndRefresh` shows the toast and has the subclass reload its list. Both
 * the buttons and the popup's text depend on `CanStillUseItems`, so overriding that one function
 * affects them together.
 */
#include "game/inventory/ui/item_list_view_populator.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "runtime/fields.h"

namespace Pellory {

void ItemListViewPopulator::Describe(Fields<ItemListViewPopulator>& fields) {
    using Self = ItemListViewPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("itemSelectionView", &Self::itemSelectionView)
        .Add("buyItemSelectionView", &Self::buyItemSelectionView)
        .Add("confirmationTitle", &Self::confirmationTitle)
        .Add("confirmationMessage", &Self::confirmationMessage)
        .Add("confirmationContinueButtonText", &Self::confirmationContinueButtonText)
        .Add("confirmationCancelButtonText", &Self::confirmationCancelButtonText)
        .Add("useCompletionText", &Self::useCompletionText)
        .Add("buyCompletionText", &Self::buyCompletionText);
}

void ItemListViewPopulator::RuntimeInitialize() {
    using Self = ItemListViewPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    // The buttons do nothing while `CanStillUseItems` returns false, for example because the timer that the items speed
    // up has ended.
    const auto addCallbackWhileUsable = [this](const char* name, void (Self::*action)(const Entry&)) {
        // The check runs at each click, not when the callback is added. `action` is captured by
        // value because the parameter is gone by then, and calling through the member pointer
        // still reaches the subclass's override.
        AddCallback(name, [this, action](const Entry& entry) {
            if (CanStillUseItems())
                (this->*action)(entry);
        });
    };
    addCallbackWhileUsable("on_use", &Self::OnUseInventoryItem);
    addCallbackWhileUsable("on_use_multi", &Self::OnUseInventoryItemMulti);
    addCallbackWhileUsable("on_buy", &Self::OnBuyInventoryItem);
}

Callback<std::optional<std::string>()> ItemListViewPopulator::TextWhileItemsAreUsable(std::string text) {
    // When the text is null, the popup closes.
    return {this, [this, text] { return CanStillUseItems() ? std::optional(text) : std::nullopt; }};
}

void ItemListViewPopulator::BuyOneWithConfirmation(const Entry& entry) {
    // An entry without a price counts as costing 0 points.
    const int price = entry.pointsCost.value_or(0);
    const std::string priceText = LocalizationUtility::FormatDecimal(price);
    // The lambda copies the entry and the price, since it may run after the caller's reference has
    // become invalid. The points are checked on confirmation, and no purchase starts if
    // `DisplayViewIfPointsUnmet` returns true.
    const auto buy = [this, entry, price] {
        if (!UIInventoryService::DisplayViewIfPointsUnmet(price))
            InventoryItemDatumExtension::PurchaseWithPoints(entry, /*amount=*/1,
                                                            {this, &ItemListViewPopulator::OnPurchased});
    };
    // The popup shows the text that `getImageDescription` returns: the price. It closes when the result is null,
    // for example because the items can't be used any more.
    ConfirmationPopupController::Instance().Show(confirmationTitle, Format(confirmationMessage, entry.name),
                                                 {this, buy}, confirmationContinueButtonText,
                                                 confirmationCancelButtonText,
                                                 {.imageAsset = BankUtility::GetPointAssetName(),
                                                  .type = ConfirmationPopupType::Currency,
                                                  .getImageDescription = TextWhileItemsAreUsable(priceText)});
}

void ItemListViewPopulator::AnnounceAndRefresh(ToastType type, const LocalizedString& text, const Entry& entry,
                                               int64_t amount) {
    // The name fills `{0}` and the amount `{1}`: "You used {0} x {1}" with "Shield" and 3 becomes
    // "You used Shield x 3".
    PelloryToastManager::Instance().ShowToastToPlayer(type, Format(text, entry.name, amount));
    // The toast appears even after the view has closed, but only a view that still exists may
    // refresh its list.
    if (!IsDestroyed())
        RefreshItems();
}

} // namespace Pellory
