#include "game/store/ui/offers/promo_presentation.h"

#include "game/store/model/local_store_product_details_extension.h"
#include "game/store/ui/products_view_populator_base.h"
#include "game/store/ui/ui_store_service.h"
#include "ui/views/view_manager.h"

namespace Pellory {

std::optional<PromoPresentation> PromoPresentation::Of(const AbstractPromoProductDetails& promo) {
    const Ref<StoreProductContentsViewAdapter> adapter = StoreService::GetViewAdapterForProduct(promo.productId);
    if (!adapter)
        return std::nullopt;
    // Fade in the buy button, unless the product is free. The view opens by itself, so the player could otherwise tap
    // the button by accident.
    const auto* local = dynamic_cast<const LocalStoreProductDetails*>(&promo);
    const bool fadeInBuyButton = !local || !LocalStoreProductDetailsExtension::IsFree(*local);
    return PromoPresentation{UIStoreService::GetProductContentsViewLayerPair(adapter),
                             ProductsViewPopulatorBase::BuildArgs(adapter, fadeInBuyButton)};
}

bool PromoPresentation::PostponeIfBlocked(ObservationSet& waiting, const ObserverCallback<>& retry) {
    auto& hasBlockingViews = ViewManager::Instance().hasBlockingViewsObservable;
    waiting.Clear();
    if (hasBlockingViews.Val())
        waiting.Observe(hasBlockingViews, retry);
    return hasBlockingViews;
}

} // namespace Pellory
