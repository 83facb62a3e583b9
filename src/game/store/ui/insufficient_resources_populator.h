#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class StoreProductContentsViewAdapter;
struct Reward;

/// Shows how much the player lacks for a cost, and offers a product of the shop that contains enough of it. Present
/// this view as `PelloryViewConstants::viewInsufficientResourcesPopup`.
class InsufficientResourcesPopulator : public ViewWidgetPopulator {
public:
    /// Returns the arguments of this view. `cost` contains the whole amount that is needed, not only the missing part.
    /// If no product contains enough, the view closes and `onUnavailable` runs.
    static ListRef BuildArgs(const Ref<Reward>& cost, const Completion<>& onUnavailable = {},
                             const Completion<>& onBuy = {}, bool dismissViewsUnderneath = true);

    static void Describe(Fields<InsufficientResourcesPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    int64_t MissingAmount() const;
    void PopulateOffer();
    void OnBuyClicked();
    void OnMoreClicked();
    void ShowDetails();
    void PurchaseProduct();
    void OnPurchased();
    void Close(bool withViewsUnderneath);

    ViewLayerPair storeDialog;

    DictionaryRef widgetDataArgs;
    Ref<Reward> cost;
    Completion<> onUnavailable;
    Completion<> onBuy;
    bool dismissViewsUnderneath = true;

    Ref<StoreProductContentsViewAdapter> offer;
    bool isPurchaseInProgress = false;
};

} // namespace Pellory
