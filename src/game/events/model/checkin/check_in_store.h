#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/check_in.h"

namespace Pellory {

struct GameState;

/// The player's progress in the current series of daily rewards.
class CheckInStore : public BaseStore<CheckInStore> {
public:
    CheckInStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Null if the server has sent no status.
    ObservableObject<Ref<UserCheckInRewardStatus>> checkInRewardStatus;
};

} // namespace Pellory
