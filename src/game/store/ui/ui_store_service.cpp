#include "game/store/ui/ui_store_service.h"

#include "engine/canvas/rect_transform.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/rewards/cost_list_widget_data_factory.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/product_reward_utils.h"
#include "game/store/ui/products_view_populator_base.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "ui/views/view_controller.h"

namespace Pellory {
namespace {

const ViewLayerPair& SingleRewardView(const RewardDescription& reward) {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    if (reward.rewardType == RewardType::HERO_UNLOCK)
        return views.viewRazezeItemProductModal;
    // No other kind of reward has the id of an avatar, so this doesn't check whether the reward is an item.
    const int itemId = reward.RewardId();
    const Ref<CounterUnit>& itemWithId = TechTreeStore::Tables().items[itemId];
    const bool isAvatar = itemWithId && itemWithId->type == CounterUnitType::Avatar;
    return isAvatar ? views.viewAvatarProductModal : views.viewSingleItemProductModal;
}

/// The total price of a purchase, or empty if it costs real money. Each currency or item occurs only once.
using Price = std::vector<Ref<Reward>>;

Price PriceOf(const StoreProductContentsViewAdapter& product, int64_t amount) {
    // A `Reward` is an amount of anything, so it can also be a part of the price.
    Price price;
    for (const Ref<Cost>& cost : product.GetLocalStoreProductCosts()) {
        if (!CostExtension::IsFree(*cost))
            price.push_back(New<Reward>(cost->costType, cost->costId, CostExtension::GetTotal(*cost, amount)));
    }
    return RewardService::MergeRewards(price);
}

bool IsGems(const Ref<Reward>& cost) {
    return cost->rewardType == RewardType::PREMIUM;
}

bool OfferWhatIsLacking(const Price& price) {
    return std::ranges::any_of(price, [](const Ref<Reward>& cost) {
        return ProductRewardUtils::IsTypeSupported(*cost) && UIInventoryService::DisplayViewIfCostUnmet(*cost);
    });
}

void AskForConfirmation(const ProductPurchase& purchase, Price price, const Completion<>& onConfirm) {
    // The extra message is the number of pieces.
    ConfirmationOptions options{.extraMessage = ProductRewardUtils::FormatCount(purchase.amount),
                                .type = ConfirmationPopupType::Currency};
    // The popup shows a price in gems as a picture with the amount, and all other costs as a list.
    if (const auto gems = std::ranges::find_if(price, IsGems); gems != price.end()) {
        options.imageAsset = ProductRewardUtils::IconOf(**gems);
        options.imageDescription =
            LocalizationUtility::FormatDecimal((*gems)->amount, /*shortenFromThisNumber=*/NameOfNumber::k_KILO);
        price.erase(gems);
    }
    const bool isWholePriceInPicture = !options.imageAsset.empty() && price.empty();
    if (!isWholePriceInPicture)
        options.costs = CostListWidgetDataFactory::PopulateTotalWidget(price);
    ConfirmationPopupController::Instance().Show(LocalizedString("Buy it for"), purchase.product->GetProductName(),
                                                 onConfirm, LocalizedString("Yes"), LocalizedString("Later"), options);
}

void WatchVideo(const ProductPurchase& purchase, const Completion<>& onWatched) {
    // Stop if the view has closed while the player was asked for confirmation.
    const auto view = purchase.caller ? purchase.caller->GetComponentInParent<ViewController>() : nullptr;
    if (!view)
        return;
    purchase.onBusyChange.InvokeIfSet(/*isBusy=*/true);
    const auto endProgress = [purchase] { purchase.onBusyChange.InvokeIfSet(/*isBusy=*/false); };
    const auto onSuccess = [endProgress, onWatched] {
        endProgress();
        onWatched();
    };
    UIRewardedVideoService::ShowRewardedVideo(*view, "product_" + purchase.product->GetProductName(),
                                              purchase.videoTexts, onSuccess, /*failure=*/endProgress);
}

void Buy(const ProductPurchase& purchase) {
    purchase.onBusyChange.InvokeIfSet(/*isBusy=*/true);
    // The buy button stays blocked after a success, because `onBought` usually closes the view.
    const auto onEnd = [purchase](bool successful) {
        if (successful)
            purchase.onBought();
        else
            purchase.onBusyChange.InvokeIfSet(/*isBusy=*/false);
    };
    // Only one of the three callbacks runs.
    UIStoreService::BuyProduct(
        purchase.caller, purchase.product->productDetails,
        /*localProductCallback=*/[onEnd](const Ref<RewardCollectingPacket>&) { onEnd(/*successful=*/true); },
        /*iapProductCallback=*/onEnd, /*failureCallback=*/[onEnd] { onEnd(/*successful=*/false); }, purchase.amount,
        purchase.rewardBurstOrigin);
}

/// Takes the next step of the purchase: asks for confirmation, opens a view about a cost that the player can't pay,
/// shows a video, or buys the product. `acceptedPrice` is the price that the player has accepted. If the price has
/// changed since then, the player is asked again.
void ContinuePurchase(const ProductPurchase& purchase, const std::optional<Price>& acceptedPrice,
                      bool hasWatchedVideo = false) {
    // The catalogue may have changed since the view was filled. If it no longer contains the product, use the record
    // that the view shows. The server decides whether the product can still be bought.
    const auto currentProduct = StoreService::GetViewAdapterForProduct(purchase.product->productDetails->productId);
    const StoreProductContentsViewAdapter& product = currentProduct ? *currentProduct : *purchase.product;
    const Price price = PriceOf(product, purchase.amount);
    const bool isAccepted = acceptedPrice && std::ranges::equal(*acceptedPrice, price, AreEqual<Ref<Reward>>);
    if (!isAccepted)
        AskForConfirmation(purchase, price,
                           [purchase, price, hasWatchedVideo] { ContinuePurchase(purchase, price, hasWatchedVideo); });
    else if (OfferWhatIsLacking(price))
        return;
    else if (!hasWatchedVideo && CostExtension::ContainsRewardedVideo(product.GetLocalStoreProductCosts()))
        WatchVideo(purchase, [purchase, price] { ContinuePurchase(purchase, price, /*hasWatchedVideo=*/true); });
    else
        Buy(purchase);
}

} // namespace

void UIStoreService::StartPurchase(const ProductPurchase& purchase) {
    // By tapping the price, the player has accepted it. A price in gems must also be confirmed.
    const Price shownPrice = PriceOf(*purchase.product, purchase.amount);
    const bool needsConfirmation = std::ranges::any_of(shownPrice, IsGems);
    ContinuePurchase(purchase, needsConfirmation ? std::nullopt : std::optional(shownPrice));
}

void UIStoreService::BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                                StoreService::LocalProductCallback localProductCallback,
                                StoreService::IapProductCallback iapProductCallback, Completion<> failureCallback,
                                int64_t amount, const Handle<SceneNode>& rewardBurstOrigin) {
    const auto onLocalProduct = [=](const Ref<RewardCollectingPacket>& packet) {
        AudioController::Play("stinger.store.purchase");
        // Check this before the callback, which may close the view.
        const bool canRewardsBurst = rewardBurstOrigin && rewardBurstOrigin->IsActiveInHierarchy() &&
                                     rewardBurstOrigin->GetComponent<RectTransform>();
        localProductCallback(packet);
        // The packet is null if the server's answer has no body.
        if (packet)
            StoreService::OnPurchaseRewardPacketReceived(*packet, *productDetails,
                                                         canRewardsBurst ? rewardBurstOrigin : nullptr);
    };
    const auto onIapProduct = [iapProductCallback](bool successful) {
        if (successful)
            AudioController::Play("stinger.store.real_money_purchase");
        iapProductCallback(successful);
    };
    StoreService::BuyProduct(caller, productDetails, onLocalProduct, onIapProduct, std::move(failureCallback), amount);
}

const ViewLayerPair&
UIStoreService::GetProductContentsViewLayerPair(const Ref<StoreProductContentsViewAdapter>& viewAdapter) {
    using Product = AbstractProductDetailsExtension;
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    if (!viewAdapter)
        return views.viewMultiItemProductModal;
    const Ref<AbstractProductDetails>& product = viewAdapter->productDetails;
    if (Product::IsVip(*product))
        return views.viewVipProductModal;
    if (Product::IsLocalProduct(product)) {
        if (const auto rewards = Product::GetDeliverableRewardDescriptions(*product); rewards.size() == 1)
            return SingleRewardView(*rewards.front());
    }
    if (Product::HasStyleFlag(*product, "is_timed_progression_promo"))
        return views.viewTimeProgressOfferModal;
    return Product::HasStyleFlag(*product, "is_fullscreen") ? views.viewFullscreenPromoModal
                                                            : views.viewMultiItemProductModal;
}

ListRef UIStoreService::GetProductContentsViewParams(const Ref<StoreProductContentsViewAdapter>& viewAdapter,
                                                     bool fadeInBuyButton) {
    return ViewLayerPairExtension::ToViewParams(GetProductContentsViewLayerPair(viewAdapter),
                                                ProductsViewPopulatorBase::BuildArgs(viewAdapter, fadeInBuyButton));
}

} // namespace Pellory
