#include "game/events/ui/checkin/daily_login_hud_populator.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/ui/checkin/ui_check_in_service.h"

namespace Pellory {

void DailyLoginHudPopulator::RegisterCallbacks() {
    AddCallback("on_collect", [](const Handle<SceneNode>& button) { UICheckInService::Collect(button); });
}

void DailyLoginHudPopulator::StartRuntimePopulating() {
    KeepFilled(&DailyLoginHudPopulator::Refill, CheckInStore::Instance().checkInRewardStatus,
               &UICheckInService::NextDay);
}

void DailyLoginHudPopulator::Refill() {
    using Rules = UserCheckInRewardStatusExtension;
    const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val();
    const bool isVisible = status && Rules::HasNextCheckIn(*status);
    widgetData["is_visible"] = isVisible;
    widgetData["can_collect"] = status && Rules::CanCheckIn(*status);
    widgetData["next_collect_timer"] = TimerWidgetPopulator::PopulateWidgetData(
        isVisible ? TimerTrackingController::Instance().GetTracker(TimerType::NEXT_CHECK_IN, status->trackId)
                  : nullptr);
}

} // namespace Pellory
