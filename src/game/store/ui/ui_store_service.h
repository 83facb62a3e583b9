#pragma once

#include "game/store/model/catalogue/store_service.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct RewardedVideoDisplaySetting;

/// A product that the player buys in a view, and the callbacks that tell the view how the purchase goes.
struct ProductPurchase {
    /// The product with the price that the view shows.
    Ref<StoreProductContentsViewAdapter> product;
    int64_t amount = 1;
    Handle<SceneNode> caller = {};
    /// The node from which the reveal of a local product's rewards starts. May be null.
    Handle<SceneNode> rewardBurstOrigin = {};
    Ref<RewardedVideoDisplaySetting> videoTexts = {};
    /// Receives true when the purchase begins, and false if it fails. If it succeeds, `onBought` runs instead. If the
    /// player pays by watching a video, this first receives true when the video begins, and false when it ends.
    Callback<void(bool isBusy)> onBusyChange = {};
    Completion<> onBought = {};
};

/// The functions with which views sell products.
class UIStoreService {
public:
    /// Buys the product whose price the player has tapped. Asks for confirmation if the price contains gems, or if
    /// the costs of a local product have changed since the view showed them. If the player can't pay a cost, opens a
    /// view about this cost instead. If they pay by watching a video, shows the video before the purchase.
    static void StartPurchase(const ProductPurchase& purchase);

    /// Calls `StoreService::BuyProduct`, and plays a sound when the purchase succeeds. After `localProductCallback`,
    /// shows the rewards of a local product. Their icons may fly out of the node `rewardBurstOrigin`.
    static void BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                           StoreService::LocalProductCallback localProductCallback,
                           StoreService::IapProductCallback iapProductCallback, Completion<> failureCallback,
                           int64_t amount = 1, const Handle<SceneNode>& rewardBurstOrigin = nullptr);

    /// Returns the view that shows the contents of the adapter's product. If the adapter is null, returns the view for
    /// products with several rewards.
    static const ViewLayerPair&
    GetProductContentsViewLayerPair(const Ref<StoreProductContentsViewAdapter>& viewAdapter);
    /// Returns the arguments for the callback "present_view", so that a button can open the view with the contents of
    /// the product.
    static ListRef GetProductContentsViewParams(const Ref<StoreProductContentsViewAdapter>& viewAdapter,
                                                bool fadeInBuyButton);
};

} // namespace Pellory
