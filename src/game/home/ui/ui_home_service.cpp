#include "game/home/ui/ui_home_service.h"

#include "game/core/audio/audio_controller.h"
#include "game/core/pellory_application.h"
#include "game/home/model/city_api.h"
#include "game/home/model/city_store.h"
#include "game/services/timers/timer_tracking_controller.h"

namespace Pellory {

void UIHomeService::ConstructionSpeedupRewardedVideo(const std::string& ticketId, int landId, Completion<> onSuccess) {
    if (!CityStore::Instance().userConstructions.Contains(landId))
        return;
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::CONSTRUCTION, landId);
    if (tracker->State() == TimerState::STATE_CLEANED)
        return;
    const auto onSpedUp = [onSuccess](const Value&) {
        AudioController::Play("stinger.room.upgrade_complete");
        onSuccess();
    };
    CityAPI::SpeedupBuildingConstructionRewardedVideo(ticketId, landId, tracker->FinishTime(), onSpedUp,
                                                      PelloryApplication::GetPlayerFacingFailureCallback(), false);
}

} // namespace Pellory
