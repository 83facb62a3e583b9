#include "game/store/ui/product_observations.h"

#include "game/common/timers/abstract_timer_tracker.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {
namespace {

/// Calls `callback` when the timer changes its state, but not when it is cleaned. Returns the callback that ends this.
Callback<> ObserveTimerState(const Ref<AbstractTimerTracker>& tracker, const ObserverCallback<>& callback) {
    const auto callUnlessCleaned = [callback](TimerState state) {
        // `STATE_CLEANED` means that the tracker was discarded, for example because the product has left the catalogue.
        // To learn that the product has left, observe its record with `RecordOf`.
        if (state != TimerState::STATE_CLEANED)
            callback();
    };
    const ObserverCallback<TimerState> onState{callback.Owner(), callUnlessCleaned};
    tracker->ObserveState(onState);
    // Does nothing if the tracker no longer exists.
    return {tracker, [&timer = *tracker, onState] { timer.RemoveStateObservation(onState); }};
}

ObservationSource TimerStateOf(TimerType type, const AbstractProductDetails& product) {
    const Ref<AbstractTimerTracker> tracker = AbstractProductDetailsExtension::GetTimerTracker(product, type);
    return [tracker](const ObserverCallback<>& callback) { return ObserveTimerState(tracker, callback); };
}

} // namespace

ObservationSource ProductObservations::RecordOf(const AbstractProductDetails& product) {
    // The source begins the observation when it is called, and returns the callback that ends it.
    return [id = product.productId](const ObserverCallback<>& callback) -> Callback<> {
        // The first two dictionaries contain the products, and the third the prices of app-store products.
        StoreStore& store = StoreStore::Instance();
        ObservationSet observations;
        observations.Observe(KeyIn(store.localStoreProductDetails, id), callback);
        observations.Observe(KeyIn(store.iapProductDetails, id), callback);
        observations.Observe(KeyIn(store.nativeProducts, id), callback);
        return [observations = std::move(observations)]() mutable { observations.Clear(); };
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
