#pragma once

#include "game/store/model/catalogue/store_service.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

/// The store as widgets use it.
class UIStoreService {
public:
    /// `StoreService::BuyProduct`, with its sound. A local product's rewards are shown from `senderTransform`, after
    /// the callback has had the chance to close views.
    static void BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                           StoreService::LocalProductCallback localProductCallback,
                           StoreService::IapProductCallback iapProductCallback, Completion<> failureCallback,
                           int64_t amount = 1, const Handle<SceneNode>& senderTransform = nullptr);

    /// Asks before gems are spent, and runs `buy` once the player agrees and has them. Asks again if the price has
    /// changed meanwhile. What costs no gems is bought at once.
    static void ConfirmPremiumPrice(const StoreProductContentsViewAdapter& viewAdapter, int64_t amount,
                                    const Completion<>& buy);

    /// The view that shows the product's contents. The adapter may be null.
    static const ViewLayerPair&
    GetProductContentsViewLayerPair(const Ref<StoreProductContentsViewAdapter>& viewAdapter);
    /// That view with its arguments, for the "present_view" callback.
    static ValueList GetProductContentsViewParams(const Ref<StoreProductContentsViewAdapter>& viewAdapter,
                                                  bool fadeInBuyButton);
};

} // namespace Pellory
