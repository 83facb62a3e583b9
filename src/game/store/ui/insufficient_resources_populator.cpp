/*
 * Finds a product that covers a cost the player can't pay, and keeps the offer up to date while
 * the view is open. App-store products are searched first and local store products only if that
 * finds nothing. PopulateOffer then runs at once and again whenever the product's record or the
 * owned amount changes. Buying leads either to the details of a bundle or straight to a purchase,
 * whose busy state keeps the view from closing itself too early.
 */
#include "game/store/ui/insufficient_resources_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/collections/list_extension.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/store/model/app_store_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "game/store/model/product_reward_utils.h"
#include "game/store/ui/product_observations.h"
#include "game/store/ui/product_widget_data_factory.h"
#include "game/store/ui/products_view_populator_base.h"
#include "game/store/ui/ui_store_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Iap = AppStoreProductDetailsExtension;
using Product = Ref<AbstractProductDetails>;

/// Returns the app-store product with the smallest amount of the reward that still covers what the player lacks.
/// Ignores bundles.
Product GetMinimumRequiredProduct(const Reward& reward) {
    // Stays null if no product passes both checks. For matching amounts of 500, 100 and 250 in
    // this order, the best goes from 500 to 100 and stays there. The comparison is strict, so the
    // first of two equal products is kept.
    Ref<AppStoreProductDetails> best;
    for (const auto& [id, product] : StoreStore::Instance().iapProductDetails) {
        if (Iap::IsBundle(*product))
            continue;
        const bool offersEnoughOfReward = Iap::IsRewardAvailable(*product, reward);
        if (offersEnoughOfReward &&
            (!best || Iap::GetMatchingRewardAmount(*product, reward) < Iap::GetMatchingRewardAmount(*best, reward)))
            best = product;
    }
    return best;
}

// A bundle wins even if a single product with a smaller amount exists. The result is null if
// neither search finds anything.
Product FindIapProductContaining(const Reward& cost) {
    const Product bundle = StoreService::GetRandomBundleContainingReward(cost);
    return bundle ? bundle : GetMinimumRequiredProduct(cost);
}

Product FindLocalProductContaining(const Reward& reward) {
    auto products = StoreStore::Instance().localStoreProductDetails.Values();
    std::erase_if(products, [&](const auto& product) {
        return !LocalStoreProductDetailsExtension::IsRewardAvailable(*product, reward);
    });
    // The check for an empty list must come first, because there is no random element to pick when
    // the filter has removed everything.
    return products.empty() ? nullptr : ListExtension::GetRandomElement(products);
}

} // namespace

ListRef InsufficientResourcesPopulator::BuildArgs(const Ref<Reward>& cost, const Completion<>& onUnavailable,
                                                  const Completion<>& onBuy, bool dismissViewsUnderneath) {
    // The order must match the one in which RuntimeSetup reads the arguments. The leading empty
    // dictionary fills the place of the extra widget data.
    return {DictionaryRef(), cost, Value::Box(onUnavailable), Value::Box(onBuy), dismissViewsUnderneath};
}

void InsufficientResourcesPopulator::Describe(Fields<InsufficientResourcesPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("storeDialog", &InsufficientResourcesPopulator::storeDialog);
}

void InsufficientResourcesPopulator::RuntimeInitialize() {
    AddCallback("on_buy", &InsufficientResourcesPopulator::OnBuyClicked);
    AddCallback("on_more", &InsufficientResourcesPopulator::OnMoreClicked);
}

void InsufficientResourcesPopulator::RuntimeSetup(const ListRef& args) {
    // Only the cost is required. Arguments are matched by position, so a new one belongs at the
    // end and in BuildArgs too.
    ReadArguments(args, Optional(widgetDataArgs), cost, Optional(onUnavailable), Optional(onBuy),
                  Optional(dismissViewsUnderneath, true));
}

void InsufficientResourcesPopulator::StartRuntimePopulating() {
    // The caller's data is copied first, so the keys that this view writes afterwards replace
    // equal ones.
    for (const auto& [key, value] : widgetDataArgs)
        widgetData[key] = value;
    widgetData["insufficient_resource_icon"] = ProductRewardUtils::IconOf(*cost);

    Product product = FindIapProductContaining(*cost);
    if (!product)
        product = FindLocalProductContaining(*cost);
    if (!product) {
        Logging::LogError("Could not find IAP product that has more than {0} of {1}:{2}!", MissingAmount(),
                          cost->rewardType, cost->rewardId);
        // This path returns before anything is observed, so PopulateOffer never runs without an
        // offer.
        DismissView();
        return onUnavailable.RunOnce();
    }
    // The offer must be set before the next statement, because PopulateOffer is called immediately
    // and reads the product id from it.
    offer = StoreService::GetViewAdapterForProduct(product->productId);
    CallNowAndOnChange(&InsufficientResourcesPopulator::PopulateOffer, ProductObservations::RecordOf(*product),
                       RewardService::AmountOf(cost->rewardType, cost->rewardId));
}

int64_t InsufficientResourcesPopulator::MissingAmount() const {
    // For a cost of 500 and 320 owned, 180 are missing. With 600 owned the result is -100, so zero
    // or less means that the player has enough.
    return cost->amount - ICloneableRewardInfoExtensions::GetOwnedAmount(*cost);
}

void InsufficientResourcesPopulator::PopulateOffer() {
    // A running purchase can itself raise the owned amount to the cost. The view then stays open,
    // so that OnPurchased can close it together with the views underneath if that was requested.
    widgetData["insufficient_resource_amount"] = MissingAmount();
    // Close the view if the player has received the missing amount in the meantime, for example as a gift.
    if (MissingAmount() <= 0 && !isPurchaseInProgress)
        return DismissView();
    const auto updatedOffer = StoreService::GetViewAdapterForProduct(offer->productDetails->productId);
    // Keep showing a product that has left the catalogue. The server decides whether it can still be bought.
    if (!updatedOffer)
        return;
    offer = updatedOffer;
    ProductWidgetDataFactory::PopulateProductDetails(widgetData, *offer->productDetails);
    // This is what the product contains, not what is missing: if 180 are missing and the product
    // holds 1000, the text is made from 1000.
    widgetData["amount"] = LocalizationUtility::FormatItemCount(offer->GetRewardAmount(*cost), /*positiveZero=*/true,
                                                                /*shortenDecimal=*/true, /*shortenToKilo=*/true);
}

void InsufficientResourcesPopulator::OnBuyClicked() {
    if (offer->IsBundle())
        ShowDetails();
    else
        PurchaseProduct();
}

void InsufficientResourcesPopulator::OnMoreClicked() {
    // Closing comes before presenting. In the other order, a dialog opened in a lower layer would
    // be dismissed with the views underneath.
    Close(/*withViewsUnderneath=*/true);
    ViewPresentorUtility::PresentViewInFront(storeDialog);
}

void InsufficientResourcesPopulator::ShowDetails() {
    Close(/*withViewsUnderneath=*/true);
    // The details open in the layer "button_pop". Close views in higher layers, because they would cover the details.
    ViewManager::Instance().DismissAllViewsAboveLayer(PelloryViewConstants::LayerButtonPop());
    // Only the address is taken from this pair. The layer is replaced by the button pop layer, to
    // match the dismissal above.
    const ViewLayerPair& details = UIStoreService::GetProductContentsViewLayerPair(offer);
    ViewManager::Instance().PresentView({details.viewAddress, PelloryViewConstants::LayerButtonPop()},
                                        ProductsViewPopulatorBase::BuildArgs(offer, /*fadeInBuyButton=*/false));
}

void InsufficientResourcesPopulator::PurchaseProduct() {
    // Ignores further clicks until the purchase reports that it is no longer busy.
    if (isPurchaseInProgress)
        return;
    UIStoreService::StartPurchase({.product = offer,
                                   .caller = &Node(),
                                   .onBusyChange = {this,
                                                    [this](bool isBusy) {
                                                        // The flag must change before PopulateOffer reads
                                                        // it. When the purchase ends, this call also makes
                                                        // up for a closing check that was held back while it
                                                        // ran.
                                                        isPurchaseInProgress = isBusy;
                                                        PopulateOffer();
                                                    }},
                                   .onBought = {this, &InsufficientResourcesPopulator::OnPurchased}});
}

// The view may be gone by the time the purchase completes. Then only the closing is skipped, and
// the buyer's callback still runs.
void InsufficientResourcesPopulator::OnPurchased() {
    if (!IsDestroyed())
        Close(dismissViewsUnderneath);
    onBuy.RunOnce();
}

void InsufficientResourcesPopulator::Close(bool withViewsUnderneath) {
    // The lower layers are found through this view's own controller, so they are dismissed before
    // the view itself.
    if (withViewsUnderneath)
        ViewManager::Instance().DismissAllViewsInLayersBelowViewLayer(GetViewController()->viewHash);
    DismissView();
}

const Registration insufficientResourcesPopulator([](TypeRegistry& types) {
    types.Add<InsufficientResourcesPopulator>();
});

} // namespace Pellory
