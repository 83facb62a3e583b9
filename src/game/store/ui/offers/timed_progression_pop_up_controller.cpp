#include "engine/data/type_registry.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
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

    /// The one that came last.
    Ref<AbstractPromoProductDetails> timedPromoToDisplay;
    /// The product ids of those that other views have kept back.
    std::vector<std::string> waiting;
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
    waiting.push_back(promo->productId);
    ShowTimedPromoPopUp();
}

void TimedProgressionPopUpController::ShowTimedPromoPopUp() {
    while (!waiting.empty() && !PromoPresentation::MustWait(
                                   blockObservation, {this, &TimedProgressionPopUpController::ShowTimedPromoPopUp})) {
        const auto offer = StoreService::GetViewAdapterForProduct(waiting.front());
        waiting.erase(waiting.begin());
        // It may have ended, or been bought, while other views were in the way.
        const auto promo = offer ? offer->productDetails.As<AbstractPromoProductDetails>() : nullptr;
        const auto view = promo && AbstractPromoProductDetailsExtension::IsOnSale(*promo)
                              ? PromoPresentation::Of(*promo)
                              : std::nullopt;
        if (view)
            ViewManager::Instance().PresentView(view->pair, view->args);
    }
}

const Registration timedProgressionPopUpController([](TypeRegistry& types) {
    types.Add<TimedProgressionPopUpController>();
});

} // namespace Pellory
