#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/toasts/toast_type.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/inventory/model/inventory_item_datum.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The base of the screens that list items to use and to buy. Their cells call "on_use", "on_use_multi" and
/// "on_buy" with their entry.
class ItemListViewPopulator : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<ItemListViewPopulator>& fields);

protected:
    using Entry = InventoryItemDatum;

    /// An override calls this one.
    void RuntimeInitialize() override;

    virtual void OnUseInventoryItem(const Entry& entry) = 0;
    virtual void OnUseInventoryItemMulti(const Entry& entry) = 0;
    virtual void OnBuyInventoryItem(const Entry& entry) = 0;

    /// It may run after the screen has closed.
    virtual void OnPurchased(const Entry& entry, int amount) = 0;
    /// Reads the entries again, and shows them.
    virtual void RefreshItems() = 0;

    /// Whether there is still something to use an item on.
    virtual bool IsOfUse() const { return true; }
    /// For a question about an item: its `getImageDescription`, with which it closes once the item is of no use.
    Callback<std::optional<std::string>()> WhileOfUse(std::string imageDescription);

    void BuyOneWithConfirmation(const Entry& entry);
    /// Tells the player what became of the items, and shows what is left.
    void Announce(ToastType type, const LocalizedString& text, const Entry& entry, int64_t amount);

    /// The amount pickers.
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
