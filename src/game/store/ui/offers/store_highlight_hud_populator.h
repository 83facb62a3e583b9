#pragma once

#include "game/common/records/timer_state.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

/// Fills the HUD button for the promotion that `StoreHighlightController` has chosen.
class StoreHighlightHudPopulator : public OnEnableWidgetPopulator {
protected:
    void RegisterCallbacks() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { RemoveProductObservers(); }

    /// Adds observers to `observations` for the data from which the promotion is chosen.
    virtual void StartObserving();
    virtual void RegisterProductObservers() {}
    virtual void RemoveProductObservers() {}
    virtual bool IsThereHighlightedPromo() const;
    virtual Ref<AbstractPromoProductDetails> GetHighlightedPromo() const;

    void OnHighlightedPromoUpdate();
    void HideHighlightedPromo();

    Ref<AbstractPromoProductDetails> highlightedPromo;

private:
    void PopulateHighlightedPromo(const Ref<StoreProductContentsViewAdapter>& viewAdapter);
};

/// Fills the HUD button for the timed promotion that ends first. Ignores promotions that are sold out.
class TimedProgressionPromoHudPopulator final : public StoreHighlightHudPopulator {
private:
    void StartObserving() override;
    void RegisterProductObservers() override;
    void RemoveProductObservers() override { productObservations.Clear(); }
    bool IsThereHighlightedPromo() const override { return GetHighlightedPromo() != nullptr; }
    Ref<AbstractPromoProductDetails> GetHighlightedPromo() const override;

    void OnProductExpiry(TimerState timerState);

    ObservationSet productObservations;
};

} // namespace Pellory
