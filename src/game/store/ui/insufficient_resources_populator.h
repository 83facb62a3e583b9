#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class StoreProductContentsViewAdapter;
struct Reward;

/// Says how much of a cost is missing, and offers one product of the store that makes it up. Present it as
/// `PelloryViewConstants::viewInsufficientResourcesPopup`.
class InsufficientResourcesPopulator : public ViewWidgetPopulator {
public:
    /// `cost` is the whole amount needed. `onUnavailable` runs, and the view closes, when no product will do.
    static ValueList BuildArgs(const Ref<Reward>& cost, const Completion<>& onUnavailable = {},
                               const Completion<>& onBuy = {}, bool dismissViewsUnderneath = true);

    static void Describe(Fields<InsufficientResourcesPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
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

    ValueDictionary widgetDataArgs;
    Ref<Reward> cost;
    Completion<> onUnavailable;
    Completion<> onBuy;
    bool dismissViewsUnderneath = true;

    Ref<StoreProductContentsViewAdapter> offer;
    bool isPurchaseInProgress = false;
};

} // namespace Pellory
