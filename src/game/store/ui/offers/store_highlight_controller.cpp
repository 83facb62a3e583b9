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

using PromoRules = AbstractPromoProductDetailsExtension;
using ProductRules = AbstractProductDetailsExtension;

const ResetOnRestart resetHighlight([] { StoreHighlightController::highlightedPromo.SetVal(nullptr); });

/// Whether the promotion can open several times in a session, for example again during its cooldown.
bool IsHighlightedAgainAfterCooldown(const AbstractPromoProductDetails& promo) {
    return PromoRules::CanHighlightOnViewOrAvailable(promo);
}

/// Returns the key of the saved list that shows whether the promotion counts as already highlighted. For some
/// promotions, this is another list during their cooldown.
const char* SeenListKeyOf(const AbstractPromoProductDetails& promo) {
    return IsHighlightedAgainAfterCooldown(promo) && PromoRules::IsInCooldown(promo)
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
        if (!IsHighlightedAgainAfterCooldown(*promo) || !ProductRules::ShouldShowProduct(*promo))
            continue;
        // The ids of timers are numbers, so a cooldown and its timer are found by the product's hashed id.
        const bool isInCooldown =
            store.purchasableProductsInCooldownByHashedProductIds.Contains(ProductRules::GetHashedProductId(*promo));
        if (isInCooldown)
            TimerObservations::ObserveState(
                observedTimerTrackers, *ProductRules::GetTimerTracker(*promo, TimerType::PRODUCT_PURCHASE_COOLDOWN),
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
    // The catalogue may contain a new record of the highlighted product.
    RefreshExistingHighlightPromo();
    Promo promo = GetHighlightPromo(/*includePreviouslySeen=*/false);
    const bool haveAllBeenSeen = !promo;
    if (haveAllBeenSeen)
        promo = GetHighlightPromo(/*includePreviouslySeen=*/true);
    highlightedPromo.SetVal(promo);
    if (promo)
        OpenPopupIfPossible(*promo, /*clearSeenList=*/haveAllBeenSeen);
}

void StoreHighlightController::OpenPopupIfPossible(const AbstractPromoProductDetails& promo, bool clearSeenList) {
    // Only one highlighted promotion opens in a session. Promotions with a cooldown can be exempt from this limit.
    if (!CanShowHighlightPopup(/*ignoreSessionLimit=*/IsHighlightedAgainAfterCooldown(promo)))
        return;
    if (PromoPresentation::PostponeIfBlocked(blockObservation,
                                             {this, &StoreHighlightController::UpdateHighlightedProduct}))
        return;

    const int hash = ProductRules::GetHashedProductId(promo);
    SetPromoAsHighlighted(PREVIOUSLY_HIGHLIGHTED_PROMOS, hash, clearSeenList);
    // During its cooldown, the promotion is also added to a second list. The first one may already contain it from
    // before the purchase that started the cooldown.
    if (PromoRules::IsInCooldown(promo))
        SetPromoAsHighlighted(PREVIOUSLY_HIGHLIGHTED_IN_COOLDOWN_PROMOS, hash, clearSeenList);
    ShowPopupOfHighlightedPromo();
}

void StoreHighlightController::RefreshExistingHighlightPromo() {
    const Promo previousRecord = highlightedPromo;
    for (const Promo& promo : StoreStore::Instance().highlightProductDetails) {
        if (previousRecord && promo->productId == previousRecord->productId)
            return highlightedPromo.SetVal(promo);
    }
}

StoreHighlightController::Promo StoreHighlightController::GetHighlightPromo(bool includePreviouslySeen) {
    for (const Promo& promo : StoreStore::Instance().highlightProductDetails) {
        const bool isDue =
            includePreviouslySeen ||
            !HasPromoAlreadyBeenHighlighted(SeenListKeyOf(*promo), ProductRules::GetHashedProductId(*promo));
        if (isDue && ProductRules::ShouldShowProduct(*promo) && PromoRules::IsOnSale(*promo))
            return promo;
    }
    return nullptr;
}

bool StoreHighlightController::CanShowHighlightPopup(bool ignoreSessionLimit) const {
    if (isRewardDisplayOpen || !highlightedPromo.Val())
        return false;
    const bool hasOpenedInSession = lastHighlightPopupViewHash.has_value();
    if (hasOpenedInSession &&
        (!ignoreSessionLimit || ViewManager::Instance().IsViewVisibleOnScreen(*lastHighlightPopupViewHash)))
        return false;
    const bool isUnderAttack = !RealmService::GetAttackers().empty();
    return !isUnderAttack;
}

void StoreHighlightController::ShowPopupOfHighlightedPromo() {
    if (const std::optional<PromoPresentation> popup = PromoPresentation::Of(*highlightedPromo.Val()))
        lastHighlightPopupViewHash = ViewManager::Instance().RefreshTopOrPresentView(
            popup->view.viewAddress, popup->view.layerName, popup->args);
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

void StoreHighlightController::SetPromoAsHighlighted(const std::string& preferenceKey, int promoHash,
                                                     bool clearSeenList) {
    HashSet<int>& highlighted = FetchAlreadyHighlightedPromosIfNecessary(preferenceKey);
    if (clearSeenList)
        highlighted.Clear();
    highlighted.Add(promoHash);
    BaseUserKeyValueStorage::Instance().SetList(preferenceKey,
                                                std::vector<int>(highlighted.begin(), highlighted.end()));
}

const Registration storeHighlightController([](TypeRegistry& types) { types.Add<StoreHighlightController>(); });

} // namespace Pellory
