#include "game/store/ui/ui_store_service.h"

#include "engine/canvas/rect_transform.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/records/reward_description.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/ui/products_view_populator_base.h"

namespace Pellory {
namespace {

const ViewLayerPair& SingleRewardView(const RewardDescription& reward) {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    if (reward.rewardType == RewardType::HERO_UNLOCK)
        return views.viewRazezeItemProductModal;
    const Ref<CounterUnit>& item = TechTreeStore::Tables().items[reward.rewardAssetId];
    return item && item->type == CounterUnitType::Avatar ? views.viewAvatarProductModal
                                                         : views.viewSingleItemProductModal;
}

/// The gems that so many would cost.
int64_t GetPremiumPrice(const StoreProductContentsViewAdapter& viewAdapter, int64_t amount) {
    int64_t price = 0;
    for (const Ref<Cost>& cost : viewAdapter.GetLocalStoreProductCosts()) {
        if (cost->costType == RewardType::PREMIUM && !CostExtension::IsFree(*cost) &&
            __builtin_add_overflow(price, CostExtension::GetTotal(*cost, amount), &price))
            return INT64_MAX;
    }
    return price;
}

} // namespace

void UIStoreService::BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                                StoreService::LocalProductCallback localProductCallback,
                                StoreService::IapProductCallback iapProductCallback, Completion<> failureCallback,
                                int64_t amount, const Handle<SceneNode>& senderTransform) {
    const auto onLocalProduct = [=](const Ref<RewardCollectingPacket>& packet) {
        AudioController::Play("stinger.store.purchase");
        const bool isOnScreen =
            senderTransform && senderTransform->IsActiveInHierarchy() && senderTransform->GetComponent<RectTransform>();
        localProductCallback(packet);
        if (packet)
            StoreService::OnPurchaseRewardPacketReceived(*packet, *productDetails,
                                                         isOnScreen ? senderTransform : nullptr);
    };
    const auto onIapProduct = [iapProductCallback](bool successful) {
        if (successful)
            AudioController::Play("stinger.store.real_money_purchase");
        iapProductCallback(successful);
    };
    StoreService::BuyProduct(caller, productDetails, onLocalProduct, onIapProduct, std::move(failureCallback), amount);
}

void UIStoreService::ConfirmPremiumPrice(const StoreProductContentsViewAdapter& viewAdapter, int64_t amount,
                                         const Completion<>& buy) {
    const int64_t price = GetPremiumPrice(viewAdapter, amount);
    if (price < 1)
        return buy();
    const auto onConfirm = [price, amount, buy, productId = viewAdapter.productDetails->productId] {
        const Ref<StoreProductContentsViewAdapter> current = StoreService::GetViewAdapterForProduct(productId);
        if (current && GetPremiumPrice(*current, amount) != price)
            ConfirmPremiumPrice(*current, amount, buy);
        else if (!UIInventoryService::DisplayViewIfPointsUnmet(price))
            buy();
    };
    ConfirmationPopupController::Instance().Show(
        LocalizedString("Buy it for"), viewAdapter.GetProductName(), onConfirm, LocalizedString("Yes"),
        LocalizedString("Later"),
        {.extraMessage = LocalizationUtility::FormatItemCount(amount, true),
         .imageAsset = BankUtility::GetPointAssetName(),
         .imageDescription = LocalizationUtility::FormatDecimal(price, NameOfNumber::k_KILO),
         .type = ConfirmationPopupType::Currency});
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

ValueList UIStoreService::GetProductContentsViewParams(const Ref<StoreProductContentsViewAdapter>& viewAdapter,
                                                       bool fadeInBuyButton) {
    return ViewLayerPairExtension::ToViewParams(GetProductContentsViewLayerPair(viewAdapter),
                                                ProductsViewPopulatorBase::BuildArgs(viewAdapter, fadeInBuyButton));
}

} // namespace Pellory
