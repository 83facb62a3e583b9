#include "game/store/ui/offers/timed_progression_pop_up_controller.h"

#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/offers/promo_presentation.h"
#include "ui/views/view_manager.h"

namespace Pellory {

using Self = TimedProgressionPopUpController;

void Self::OnStart() {
    observations.Observe(StoreStore::Instance().timedPromoToDisplay, {this, &Self::OnTimedPromoToDisplayUpdate});
    OnTimedPromoToDisplayUpdate();
}

void Self::OnDestroy() {
    observations.Clear();
    blockObservation.Clear();
    SingletonBehaviour::OnDestroy();
}

void Self::OnTimedPromoToDisplayUpdate() {
    const Ref<AbstractPromoProductDetails>& promo = StoreStore::Instance().timedPromoToDisplay;
    if (!StoreService::IAPPromotionsReceived() || !promo ||
        (timedPromoToDisplay && timedPromoToDisplay->productId == promo->productId))
        return;
    timedPromoToDisplay = promo;
    ShowTimedPromoPopUp();
}

void Self::ShowTimedPromoPopUp() {
    if (PromoPresentation::MustWait(blockObservation, {this, &Self::ShowTimedPromoPopUp}))
        return;
    if (const std::optional<PromoPresentation> view = PromoPresentation::Of(*timedPromoToDisplay))
        ViewManager::Instance().PresentView(view->pair, view->args);
}

} // namespace Pellory
