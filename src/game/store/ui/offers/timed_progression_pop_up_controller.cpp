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

/// Opens the view of a timed promotion when the player is offered it for the first time. If the catalogue contains
/// several new ones at once, only one of them opens.
class TimedProgressionPopUpController final : public SingletonBehaviour<TimedProgressionPopUpController> {
private:
    void OnStart() override;

    void OnTimedPromoToDisplayUpdate();
    void ShowTimedPromoPopUp();

    /// The last promotion that was taken from `StoreStore::timedPromoToDisplay`.
    Ref<AbstractPromoProductDetails> lastHandledPromo;
    /// The product ids of the promotions that wait until no other view is in the way.
    std::vector<std::string> waitingProductIds;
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
    const bool wasHandled = lastHandledPromo && promo && lastHandledPromo->productId == promo->productId;
    // As long as the catalogue contains no promotion for real money, it counts as incomplete.
    if (!StoreService::IAPPromotionsReceived() || !promo || wasHandled)
        return;
    lastHandledPromo = promo;
    waitingProductIds.push_back(promo->productId);
    ShowTimedPromoPopUp();
}

void TimedProgressionPopUpController::ShowTimedPromoPopUp() {
    // After a promotion has opened, the next one waits until no view is in the way any more.
    while (!waitingProductIds.empty()) {
        if (PromoPresentation::PostponeIfBlocked(blockObservation,
                                                 {this, &TimedProgressionPopUpController::ShowTimedPromoPopUp}))
            return;
        const auto offer = StoreService::GetViewAdapterForProduct(waitingProductIds.front());
        waitingProductIds.erase(waitingProductIds.begin());
        // Skip the promotion if it has ended or has been bought while other views were in the way.
        const auto promo = offer ? offer->productDetails.As<AbstractPromoProductDetails>() : nullptr;
        const auto presentation = promo && AbstractPromoProductDetailsExtension::IsOnSale(*promo)
                                      ? PromoPresentation::Of(*promo)
                                      : std::nullopt;
        if (presentation)
            ViewManager::Instance().PresentView(presentation->view, presentation->args);
    }
}

const Registration timedProgressionPopUpController([](TypeRegistry& types) {
    types.Add<TimedProgressionPopUpController>();
});

} // namespace Pellory
