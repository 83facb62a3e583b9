#include "game/store/ui/product_observations.h"

#include "game/common/timers/abstract_timer_tracker.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {
namespace {

/// Notifies when the timer changes its state. The result is a function that registers a callback, and returns another
/// callback to remove it.
ObservationSource TimerStateOf(TimerType type, const AbstractProductDetails& product) {
    return [tracker =
                AbstractProductDetailsExtension::GetTimerTracker(product, type)](const ObserverCallback<>& callback) {
        const ObserverCallback<TimerState> onState{callback.Owner(), [callback](TimerState state) {
                                                       // Ignore `STATE_CLEANED`: it means that the tracker was
                                                       // discarded, because the product or its cooldown has changed.
                                                       // `RecordOf` and `CooldownOf` notify the observers of that.
                                                       if (state != TimerState::STATE_CLEANED)
                                                           callback();
                                                   }};
        tracker->ObserveState(onState);
        // This callback doesn't keep the tracker alive, and does nothing if the tracker no longer exists.
        return Callback<>{tracker, [&timer = *tracker, onState] { timer.RemoveStateObservation(onState); }};
    };
}

} // namespace

ObservationSource ProductObservations::RecordOf(const AbstractProductDetails& product) {
    return [id = product.productId](const ObserverCallback<>& callback) -> Callback<> {
        // The product is in one of the first two dictionaries, and its price in the third.
        StoreStore& store = StoreStore::Instance();
        ObservationSet observations;
        observations.Observe(KeyIn(store.localStoreProductDetails, id), callback);
        observations.Observe(KeyIn(store.iapProductDetails, id), callback);
        observations.Observe(KeyIn(store.nativeProducts, id), callback);
        return [observations]() mutable { observations.Clear(); };
    };
}

ObservationSource ProductObservations::CooldownOf(const AbstractProductDetails& product) {
    return KeyIn(StoreStore::Instance().purchasableProductsInCooldownByHashedProductIds,
                 AbstractProductDetailsExtension::GetHashedProductId(product));
}

ObservationSource ProductObservations::CooldownTimerOf(const AbstractProductDetails& product) {
    return TimerStateOf(TimerType::PRODUCT_PURCHASE_COOLDOWN, product);
}

ObservationSource ProductObservations::PromoTimerOf(const AbstractProductDetails& product) {
    return TimerStateOf(TimerType::ABSTRACT_PROMO_PRODUCT, product);
}

} // namespace Pellory
