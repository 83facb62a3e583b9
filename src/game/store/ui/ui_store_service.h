#pragma once

#include "game/store/model/catalogue/store_service.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct RewardedVideoDisplaySetting;

/// What a screen sells, and what it hears of the sale.
struct ProductSale {
    /// With the price that the screen shows.
    Ref<StoreProductContentsViewAdapter> product;
    int64_t amount = 1;
    Handle<SceneNode> caller = {};
    /// Where a local product's rewards come from; nowhere in particular if it is null.
    Handle<SceneNode> senderTransform = {};
    Ref<RewardedVideoDisplaySetting> videoTexts = {};
    /// Hears true once the player has agreed, and false if nothing comes of it.
    Callback<void(bool isInProgress)> onProgress = {};
    Completion<> onBought = {};
};

/// The store as widgets use it.
class UIStoreService {
public:
    /// The way from a tap on a price to the goods. Gems are spent, and a price is paid that has changed since it was
    /// shown, only when the player agrees; what costs a video is given for watching one.
    static void SellProduct(const ProductSale& sale);

    /// `StoreService::BuyProduct`, with its sound. A local product's rewards are shown from `senderTransform`, after
    /// the callback has had the chance to close views.
    static void BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                           StoreService::LocalProductCallback localProductCallback,
                           StoreService::IapProductCallback iapProductCallback, Completion<> failureCallback,
                           int64_t amount = 1, const Handle<SceneNode>& senderTransform = nullptr);

    /// The view that shows the product's contents. The adapter may be null.
    static const ViewLayerPair&
    GetProductContentsViewLayerPair(const Ref<StoreProductContentsViewAdapter>& viewAdapter);
    /// That view with its arguments, for the "present_view" callback.
    static ValueList GetProductContentsViewParams(const Ref<StoreProductContentsViewAdapter>& viewAdapter,
                                                  bool fadeInBuyButton);
};

} // namespace Pellory
