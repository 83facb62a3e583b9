/*
 * Keeps the check-in status from the latest game state. The constructor also registers the timer
 * tracker manager and sets up the notification producer, so both are in place once the store
 * exists.
 */
#include "game/events/checkin/check_in_store.h"

#include "game/core/model/game_state.h"
#include "game/events/checkin/next_check_in.h"
#include "game/services/timers/timer_tracking_controller.h"

namespace Pellory {

CheckInStore::CheckInStore() {
    Mirror("check_in_reward_status", checkInRewardStatus);
    TimerTrackingController::RegisterTimerTrackerManager(New<NextCheckInTimerTrackerManager>());
    New<NextCheckInNotificationProducer>(*this)->OnStoreSetup();
}

void CheckInStore::OnGameStateUpdate(const GameState& gameState) {
    checkInRewardStatus.SetVal(gameState.checkInRewardStatus);
}

} // namespace Pellory
