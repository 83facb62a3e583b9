#include "engine/data/type_registry.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/stores/user_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {
namespace {

/// Shows in the HUD how long the player can't raise a shield. Toasts tell the player when this time begins and ends.
class ShieldPreventionHudPopulator final : public OnEnableWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void Refill();
    void ShowToastAfterChange(bool isPrevented);

    ObservationSet timerObservation;
    /// Whether the player couldn't raise a shield at the last update. A toast appears when this changes. Null before
    /// the first update, which shows no toast.
    std::optional<bool> shieldPreventionActive;
};

} // namespace

void ShieldPreventionHudPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&ShieldPreventionHudPopulator::Refill, RealmStore::Instance().userCities);
}

void ShieldPreventionHudPopulator::StopRuntimePopulating() {
    timerObservation.Clear();
}

void ShieldPreventionHudPopulator::Refill() {
    const bool isPrevented = RealmService::IsShieldPrevented();
    const Ref<AbstractTimerTracker> timer = TimerTrackingController::Instance().GetTracker(
        TimerType::SHIELD_PREVENTION_EXPIRY, UserStore::Instance().UserId());
    timerObservation.Clear();
    if (timer)
        TimerObservations::ObserveState(timerObservation, *timer, {this, [this](TimerState) { Refill(); }});
    widgetData["is_visible"] = isPrevented;
    widgetData["shield_prevention_timer"] = TimerWidgetPopulator::PopulateWidgetData(timer);
    SetDirty();
    ShowToastAfterChange(isPrevented);
}

void ShieldPreventionHudPopulator::ShowToastAfterChange(bool isPrevented) {
    const std::optional<bool> wasPrevented = std::exchange(shieldPreventionActive, isPrevented);
    if (wasPrevented && wasPrevented != isPrevented)
        PelloryToastManager::Instance().ShowToastToPlayer(isPrevented ? ToastType::ShieldPreventionStarted
                                                                      : ToastType::ShieldPreventionExpired,
                                                          /*formatArgs=*/ListRef(), /*additionalWidgetData=*/{});
}

const Registration shieldPreventionHudPopulator([](TypeRegistry& types) { types.Add<ShieldPreventionHudPopulator>(); });

} // namespace Pellory
