#pragma once

#include "game/common/timers/abstract_server_timer_tracker.h"
#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/store/model/product_in_cooldown.h"
#include "game/store/records/product_details.h"

// The timers of the shop's products. The id of a timer is the hash from
// `AbstractProductDetailsExtension::GetHashedProductId`.

namespace Pellory {

/// Tracks the time until the end date of a promotion.
class AbstractPromoProductTimerTracker
    : public TimerTrackerOf<AbstractPromoProductDetails, AbstractServerTimerTracker> {
public:
    AbstractPromoProductTimerTracker(int64_t id, Ref<AbstractPromoProductDetails> product)
        : TimerTrackerOf(id, TimerType::ABSTRACT_PROMO_PRODUCT, std::move(product)) {}

    /// A promotion that has an end date but no start date counts as started.
    int64_t StartTime() const override {
        return model ? model->promoStartDate.value_or(model->promoEndDate ? NON_ZERO_NUMBER : NEVER) : NON_ZERO_NUMBER;
    }
    int64_t FinishTime() const override { return model ? model->promoEndDate.value_or(NEVER) : NEVER; }
    int64_t FreeStateTime() const override { return model ? FinishTime() : NON_ZERO_NUMBER; }
    int GetDuration() const override { return model ? SecondsBetween(StartTime(), FinishTime()) : NON_ZERO_NUMBER; }
    bool IsIndefinite() const override { return model && !model->promoEndDate; }
};

/// Tracks the time until a product can be bought again.
class ProductPurchaseCooldownTimerTracker : public TimerTrackerOf<ProductInCooldown, AbstractServerTimerTracker> {
public:
    ProductPurchaseCooldownTimerTracker(int64_t id, Ref<ProductInCooldown> cooldown)
        : TimerTrackerOf(id, TimerType::PRODUCT_PURCHASE_COOLDOWN, std::move(cooldown), {.canBeSpedUp = true}) {}

    int64_t StartTime() const override { return model ? model->purchaseCooldownStartDate : NON_ZERO_NUMBER; }
    int64_t FinishTime() const override { return model ? model->purchaseCooldownEndDate : NEVER; }
    int64_t FreeStateTime() const override { return model ? FinishTime() : NON_ZERO_NUMBER; }
    int GetDuration() const override { return model ? SecondsBetween(StartTime(), FinishTime()) : NON_ZERO_NUMBER; }
};

class AbstractPromoProductTimerTrackerManager : public TimerTrackerManagerOf<AbstractPromoProductTimerTracker> {
public:
    AbstractPromoProductTimerTrackerManager() : TimerTrackerManagerOf({TimerType::ABSTRACT_PROMO_PRODUCT}) {}

    void StartObserving() override;
    void RefreshTimers() override;

private:
    /// Whether the id belongs to a promotion that hasn't ended. If it doesn't, the next refresh removes the timer with
    /// this id. This searches both the local and the app-store products, because their timers are in the same
    /// dictionary.
    static bool IsTrackerValid(int64_t id);

    void RefreshTimersForLocalProducts();
    void RefreshTimersForIapProducts();
};

class ProductPurchaseCooldownTimerTrackerManager : public TimerTrackerManagerOf<ProductPurchaseCooldownTimerTracker> {
public:
    ProductPurchaseCooldownTimerTrackerManager() : TimerTrackerManagerOf({TimerType::PRODUCT_PURCHASE_COOLDOWN}) {}

    void StartObserving() override;
    void RefreshTimers() override;
};

} // namespace Pellory
