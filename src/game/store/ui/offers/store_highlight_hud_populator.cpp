/*
 * Keeps the data of a HUD button in step with one promotion. Both populators share the same path:
 * a change in the observed data leads to `OnHighlightedPromoUpdate`, which chooses the promotion
 * again through virtual getters, then either fills `widgetData` or hides the button. The base
 * class takes the promotion from `StoreHighlightController`, while the timed variant searches a
 * list in `StoreStore` and also reacts when the timer of the shown promotion finishes.
 */
#include "game/store/ui/offers/store_highlight_hud_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/offers/store_highlight_controller.h"
#include "game/store/ui/ui_store_service.h"

namespace Pellory {
namespace {

using TimedPromoPopulator = TimedProgressionPromoHudPopulator;

// The displayed countdown and the expiry observer both get their tracker here, so that they follow
// the same type of timer.
Ref<AbstractTimerTracker> TimerOf(const AbstractPromoProductDetails& promo) {
    return AbstractProductDetailsExtension::GetTimerTracker(promo, TimerType::ABSTRACT_PROMO_PRODUCT);
}

} // namespace

void StoreHighlightHudPopulator::RegisterCallbacks() {
    AddCallback("present_view", [](const ListRef& args) { ViewPresentorUtility::PresentView(args); });
}

void StoreHighlightHudPopulator::StartRuntimePopulating() {
    StartObserving();
    OnHighlightedPromoUpdate();
}

void StoreHighlightHudPopulator::StartObserving() {
    const ObserverCallback<> update{this, &StoreHighlightHudPopulator::OnHighlightedPromoUpdate};
    observations.Observe(StoreHighlightController::highlightedPromo, update);
    // The button also depends on the unfolding of the store, so it may have to appear or vanish
    // while the promotion stays the same.
    observations.Observe(UnfoldingStore::Instance().userUnfoldings, update);
}

bool StoreHighlightHudPopulator::IsThereHighlightedPromo() const {
    return GetHighlightedPromo() && UnfoldingService::IsUnfolded(UnfoldingStep::STORE);
}

Ref<AbstractPromoProductDetails> StoreHighlightHudPopulator::GetHighlightedPromo() const {
    return StoreHighlightController::highlightedPromo;
}

void StoreHighlightHudPopulator::OnHighlightedPromoUpdate() {
    // This comes before the early return below, so that a hidden button keeps no observer for its
    // former promotion.
    RemoveProductObservers();
    highlightedPromo = IsThereHighlightedPromo() ? GetHighlightedPromo() : nullptr;
    // The adapter is null if the promotion has just left the catalogue, or if its price isn't known.
    const auto adapter =
        highlightedPromo ? StoreService::GetViewAdapterForProduct(highlightedPromo->productId) : nullptr;
    if (!adapter)
        return HideHighlightedPromo();
    PopulateHighlightedPromo(adapter);
    // Overrides may dereference `highlightedPromo`, because a null promotion has no adapter and
    // never gets this far.
    RegisterProductObservers();
}

void StoreHighlightHudPopulator::PopulateHighlightedPromo(const Ref<StoreProductContentsViewAdapter>& viewAdapter) {
    const bool hasTimer = highlightedPromo->promoEndDate.has_value();
    widgetData["is_there_promo_to_highlight"] = true;
    widgetData["promo_icon_address"] = highlightedPromo->iconAsset;
    // Written even if false, because the dictionary may still hold true from the promotion before.
    widgetData["should_show_promo_timer"] = hasTimer;
    if (hasTimer) {
        // Fills the same dictionary again, if there is one.
        const auto timerData = widgetData.Get("promo_timer").AsOrDefault<DictionaryRef>();
        widgetData["promo_timer"] = TimerWidgetPopulator::PopulateWidgetData(timerData, TimerOf(*highlightedPromo));
    }
    widgetData["promo_detail_params"] =
        UIStoreService::GetProductContentsViewParams(viewAdapter, /*fadeInBuyButton=*/false);
    SetDirty();
}

void StoreHighlightHudPopulator::HideHighlightedPromo() {
    // The other keys keep their old values until the next promotion overwrites them.
    widgetData["is_there_promo_to_highlight"] = false;
    SetDirty();
}

// Doesn't call the base version, so neither `highlightedPromo` of the controller nor the
// unfoldings refresh this button.
void TimedPromoPopulator::StartObserving() {
    observations.Observe(StoreStore::Instance().timedPromoProductDetails,
                         {this, &TimedPromoPopulator::OnHighlightedPromoUpdate});
}

Ref<AbstractPromoProductDetails> TimedPromoPopulator::GetHighlightedPromo() const {
    // Skip promotions that are sold out. Also skip promotions with less than a second left, because their timers
    // already count as finished.
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    for (const Ref<AbstractPromoProductDetails>& promo : StoreStore::Instance().timedPromoProductDetails) {
        // The first match wins, so the order of the list decides. With an end date of 1000, a
        // promotion is still chosen at 998.5 but skipped at 999.5. Without an end date, the time
        // left is practically endless.
        if (promo->promoEndDate.value_or(INT64_MAX) - now >= 1 &&
            !AbstractPromoProductDetailsExtension::IsMaxAmountPurchased(*promo))
            return promo;
    }
    return nullptr;
}

void TimedPromoPopulator::RegisterProductObservers() {
    if (highlightedPromo->promoEndDate)
        TimerObservations::ObserveState(productObservations, *TimerOf(*highlightedPromo),
                                        {this, &TimedPromoPopulator::OnProductExpiry});
}

void TimedPromoPopulator::OnProductExpiry(TimerState timerState) {
    if (timerState != TimerState::STATE_FINISHED)
        return;
    // The finished promotion may still be in the list, but `GetHighlightedPromo` skips it by its
    // end date, so the button can move on before the refresh is requested.
    OnHighlightedPromoUpdate();
    StoreService::Refresh();
}

const Registration storeHighlightHudPopulator([](TypeRegistry& types) {
    types.Add<StoreHighlightHudPopulator>().Add<TimedProgressionPromoHudPopulator>();
});

} // namespace Pellory
