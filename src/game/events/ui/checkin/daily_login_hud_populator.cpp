#include "engine/data/type_registry.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/ui/checkin/ui_check_in_service.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {
namespace {

/// Lets the player collect the daily reward on the HUD, and shows the time until the next one. The widget is hidden
/// when no further daily rewards are left.
class DailyLoginHudPopulator final : public OnEnableWidgetPopulator {
protected:
    void RegisterCallbacks() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
};

} // namespace

void DailyLoginHudPopulator::RegisterCallbacks() {
    AddCallback("on_collect", [] { UICheckInService::Collect(); });
}

void DailyLoginHudPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&DailyLoginHudPopulator::Refill, CheckInStore::Instance().checkInRewardStatus,
                       &UICheckInService::ObserveNextDay);
}

void DailyLoginHudPopulator::Refill() {
    using CheckInStatus = UserCheckInRewardStatusExtension;
    const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val();
    // The next check-in may also be the one that the player can collect now.
    const bool isVisible = status && CheckInStatus::HasNextCheckIn(*status);
    widgetData["is_visible"] = isVisible;
    widgetData["can_collect"] = status && CheckInStatus::CanCheckIn(*status);
    // The timer has the id of the player's `CheckInRewardTrack`, a series of daily rewards.
    widgetData["next_collect_timer"] = TimerWidgetPopulator::PopulateWidgetData(
        isVisible ? TimerTrackingController::Instance().GetTracker(TimerType::NEXT_CHECK_IN, status->trackId)
                  : nullptr);
}

const Registration dailyLoginHudPopulator([](TypeRegistry& types) { types.Add<DailyLoginHudPopulator>(); });

} // namespace Pellory
