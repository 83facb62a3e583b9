#include "engine/data/type_registry.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/records/product_details.h"
#include "game/store/ui/offers/promo_presentation.h"
#include "observation/observation_set.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Opens each timed promotion when the player has earned it.
class TimedProgressionPopUpController final : public SingletonBehaviour<TimedProgressionPopUpController> {
private:
    void OnStart() override;

    void OnTimedPromoToDisplayUpdate();
    void ShowTimedPromoPopUp();

    /// The one that was opened last.
    Ref<AbstractPromoProductDetails> timedPromoToDisplay;
    ObservationSet blockObservation;
};

} // namespace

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

const Registration timedProgressionPopUpController([](TypeRegistry& types) {
    types.Add<TimedProgressionPopUpController>();
});

} // namespace Pellory
