#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/toasts/toast_type.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/inventory/model/inventory_item_datum.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Base of the views that list items to use and to buy. The cells call "on_use", "on_use_multi" and "on_buy" with their
/// `InventoryItemDatum`.
class ItemListViewPopulator : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<ItemListViewPopulator>& fields);

protected:
    using Entry = InventoryItemDatum;

    /// Overrides must call this function.
    void RuntimeInitialize() override;

    virtual void OnUseInventoryItem(const Entry& entry) = 0;
    virtual void OnUseInventoryItemMulti(const Entry& entry) = 0;
    virtual void OnBuyInventoryItem(const Entry& entry) = 0;

    /// Runs when a purchase has succeeded. The view may already have closed.
    virtual void OnPurchased(const Entry& entry, int amount) = 0;
    /// Reads the items again, and updates the list.
    virtual void RefreshItems() = 0;

    /// Whether the player can still use the items. For example, they can't after the timer that the items speed up has
    /// ended.
    virtual bool CanStillUseItems() const { return true; }
    /// Returns a function for `ConfirmationOptions::getImageDescription`. The function returns `text` as long as
    /// `CanStillUseItems` returns true. After that, it returns null, which closes the confirmation popup.
    Callback<std::optional<std::string>()> TextWhileItemsAreUsable(std::string text);

    void BuyOneWithConfirmation(const Entry& entry);
    /// Shows a toast that says how many items were used or bought, and updates the list.
    void AnnounceAndRefresh(ToastType type, const LocalizedString& text, const Entry& entry, int64_t amount);

    /// The view in which the player chooses how many of an item to use. `buyItemSelectionView` is the one for buying.
    ViewLayerPair itemSelectionView;
    ViewLayerPair buyItemSelectionView;

    LocalizedString confirmationTitle = "Confirm";
    LocalizedString confirmationMessage = "Purchase {0}?";
    LocalizedString confirmationContinueButtonText = "Yes";
    LocalizedString confirmationCancelButtonText = "Later";
    LocalizedString useCompletionText = "You used {0} x {1}";
    LocalizedString buyCompletionText = "You purchased {0} x {1}";
};

} // namespace Pellory
