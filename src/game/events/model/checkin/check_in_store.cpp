/*
 * Takes the daily reward status from each game state and shares it with the timer and the
 * notification, which both observe `checkInRewardStatus`.
 */
#include "game/events/model/checkin/check_in_store.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/records/game_state.h"
#include "game/events/model/checkin/next_check_in.h"

namespace Pellory {

CheckInStore::CheckInStore() {
    MirrorMember("check_in_reward_status", checkInRewardStatus);
    TimerTrackingController::RegisterTimerTrackerManager(New<NextCheckInTimerTrackerManager>());
    AddStoreObserver<NextCheckInNotificationProducer>(*this);
}

void CheckInStore::OnGameStateUpdate(const GameState& gameState) {
    // A game state without a status sets null here, so observers must check for it.
    checkInRewardStatus.SetVal(gameState.checkInRewardStatus);
}

} // namespace Pellory
