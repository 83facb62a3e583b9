#include "game/store/ui/offers/timed_progression_pop_up_controller.h"

#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/offers/promo_presentation.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void TimedProgressionPopUpController::OnStart() {
    StoreStore::Instance().timedPromoToDisplay.Observe(
        {this, &TimedProgressionPopUpController::OnTimedPromoToDisplayUpdate});
    OnTimedPromoToDisplayUpdate();
}

void TimedProgressionPopUpController::OnTimedPromoToDisplayUpdate() {
    const Ref<AbstractPromoProductDetails>& promo = StoreStore::Instance().timedPromoToDisplay;
    if (!StoreService::IAPPromotionsReceived() || !promo ||
        (timedPromoToDisplay && timedPromoToDisplay->productId == promo->productId))
        return;
    timedPromoToDisplay = promo;
    ShowTimedPromoPopUp();
}

void TimedProgressionPopUpController::ShowTimedPromoPopUp() {
    if (PromoPresentation::MustWait(blockObservation, {this, &TimedProgressionPopUpController::ShowTimedPromoPopUp}))
        return;
    // It may have ended, or been bought, while other views were in the way.
    if (!AbstractPromoProductDetailsExtension::IsOnSale(*timedPromoToDisplay))
        return;
    if (const std::optional<PromoPresentation> view = PromoPresentation::Of(*timedPromoToDisplay))
        ViewManager::Instance().PresentView(view->pair, view->args);
}

} // namespace Pellory
