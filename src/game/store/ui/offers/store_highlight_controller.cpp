#include "game/store/ui/offers/store_highlight_controller.h"

#include "app/storage/base_user_key_value_storage.h"
#include "engine/data/type_registry.h"
#include "foundation/singletons/singleton_utility.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/realm/model/realm_service.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/offers/promo_presentation.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Extension = AbstractPromoProductDetailsExtension;
using Products = AbstractProductDetailsExtension;

const ResetOnRestart resetHighlight([] { StoreHighlightController::highlightedPromo.SetVal(nullptr); });

const char* PreferenceKeyOf(const AbstractPromoProductDetails& promo) {
    return Extension::CanHighlightOnViewOrAvailable(promo) && Extension::IsInCooldown(promo)
               ? StoreHighlightController::PREVIOUSLY_HIGHLIGHTED_IN_COOLDOWN_PROMOS
               : StoreHighlightController::PREVIOUSLY_HIGHLIGHTED_PROMOS;
}

} // namespace

ObservableObject<Ref<AbstractPromoProductDetails>> StoreHighlightController::highlightedPromo;

void StoreHighlightController::OnStart() {
    StoreStore::Instance().highlightProductDetails.Observe(
        {this, &StoreHighlightController::OnHighlightProductDetailsUpdate});
    OnHighlightProductDetailsUpdate();
}

void StoreHighlightController::SetIsRewardDisplayOpen(bool isOpen) {
    isRewardDisplayOpen = isOpen;
    if (!isOpen)
        UpdateHighlightedProduct();
}

void StoreHighlightController::OnHighlightProductDetailsUpdate() {
    observedTimerTrackers.Clear();
    ObserveProductCooldownTimers();
    UpdateHighlightedProduct();
}

void StoreHighlightController::ObserveProductCooldownTimers() {
    const StoreStore& store = StoreStore::Instance();
    for (const Promo& promo : store.highlightProductDetails) {
        if (!Extension::CanHighlightOnViewOrAvailable(*promo) || !Products::ShouldShowProduct(*promo))
            continue;
        if (store.purchasableProductsInCooldownByHashedProductIds.Contains(Products::GetHashedProductId(*promo)))
            TimerObservations::ObserveState(observedTimerTrackers,
                                            *Products::GetTimerTracker(*promo, TimerType::PRODUCT_PURCHASE_COOLDOWN),
                                            {this, &StoreHighlightController::OnTimerStateUpdate});
    }
}

void StoreHighlightController::OnTimerStateUpdate(TimerState timerState) {
    if (timerState == TimerState::STATE_FINISHED)
        UpdateHighlightedProduct();
}

void StoreHighlightController::UpdateHighlightedProduct() {
    // Highlight nothing as long as the catalogue contains no promotion for real money, for example because it hasn't
    // arrived yet.
    if (!StoreService::IAPPromotionsReceived())
        return highlightedPromo.SetVal(nullptr);
    RefreshExistingHighlightPromo();
    Promo promo = GetHighlightPromo(false);
    const bool haveAllBeenSeen = !promo;
    if (haveAllBeenSeen)
        promo = GetHighlightPromo(true);
    highlightedPromo.SetVal(promo);
    if (!CanShowHighlightPopup(promo && Extension::CanHighlightOnViewOrAvailable(*promo)) ||
        PromoPresentation::MustWait(blockObservation, {this, &StoreHighlightController::UpdateHighlightedProduct}))
        return;

    const int hash = Products::GetHashedProductId(*promo);
    SetPromoAsHighlighted(PREVIOUSLY_HIGHLIGHTED_PROMOS, hash, haveAllBeenSeen);
    if (Extension::IsInCooldown(*promo))
        SetPromoAsHighlighted(PREVIOUSLY_HIGHLIGHTED_IN_COOLDOWN_PROMOS, hash, haveAllBeenSeen);
    ShowHighlightPopup();
}

void StoreHighlightController::RefreshExistingHighlightPromo() {
    const Promo current = highlightedPromo;
    for (const Promo& promo : StoreStore::Instance().highlightProductDetails) {
        if (current && promo->productId == current->productId)
            return highlightedPromo.SetVal(promo);
    }
}

StoreHighlightController::Promo StoreHighlightController::GetHighlightPromo(bool includePreviouslySeen) {
    for (const Promo& promo : StoreStore::Instance().highlightProductDetails) {
        const bool isDue = includePreviouslySeen || !HasPromoAlreadyBeenHighlighted(
                                                        PreferenceKeyOf(*promo), Products::GetHashedProductId(*promo));
        if (isDue && Products::ShouldShowProduct(*promo) && Extension::IsOnSale(*promo))
            return promo;
    }
    return nullptr;
}

bool StoreHighlightController::CanShowHighlightPopup(bool ignoreSessionLimit) const {
    if (isRewardDisplayOpen || !highlightedPromo.Val())
        return false;
    if (lastHighlightPopupViewHash &&
        (!ignoreSessionLimit || ViewManager::Instance().IsViewVisibleOnScreen(*lastHighlightPopupViewHash)))
        return false;
    return RealmService::GetAttackers().empty();
}

void StoreHighlightController::ShowHighlightPopup() {
    if (const std::optional<PromoPresentation> view = PromoPresentation::Of(*highlightedPromo.Val()))
        lastHighlightPopupViewHash =
            ViewManager::Instance().RefreshTopOrPresentView(view->pair.viewAddress, view->pair.layerName, view->args);
}

HashSet<int>& StoreHighlightController::FetchAlreadyHighlightedPromosIfNecessary(const std::string& preferenceKey) {
    if (!previouslyHighlightedPromoMap.Contains(preferenceKey))
        previouslyHighlightedPromoMap.Set(
            preferenceKey, HashSet<int>(BaseUserKeyValueStorage::Instance().GetList<int>(preferenceKey, {})));
    return previouslyHighlightedPromoMap[preferenceKey];
}

bool StoreHighlightController::HasPromoAlreadyBeenHighlighted(const std::string& preferenceKey, int promoHash) {
    return FetchAlreadyHighlightedPromosIfNecessary(preferenceKey).Contains(promoHash);
}

void StoreHighlightController::SetPromoAsHighlighted(const std::string& preferenceKey, int promoHash, bool clearList) {
    HashSet<int>& highlighted = FetchAlreadyHighlightedPromosIfNecessary(preferenceKey);
    if (clearList)
        highlighted.Clear();
    highlighted.Add(promoHash);
    BaseUserKeyValueStorage::Instance().SetList(preferenceKey,
                                                std::vector<int>(highlighted.begin(), highlighted.end()));
}

const Registration storeHighlightController([](TypeRegistry& types) { types.Add<StoreHighlightController>(); });

} // namespace Pellory
