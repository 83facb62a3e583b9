#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/check_in.h"

namespace Pellory {

struct GameState;

/// The player's place on the track of daily rewards.
class CheckInStore : public BaseStore<CheckInStore> {
public:
    CheckInStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Null while the server gives none.
    ObservableObject<Ref<UserCheckInRewardStatus>> checkInRewardStatus;
};

} // namespace Pellory
