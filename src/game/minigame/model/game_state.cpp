/*
 * Changes the points and the pause of a run, and notifies listeners once the new value is stored.
 */
#include "game/minigame/model/game_state.h"

#include "runtime/numeric.h"

namespace Pellory::Streamer {

void GameState::CollectPoints(int points) {
    // The sum is formed in 64 bits, so that it stops at the limits of `int` instead of
    // overflowing.
    collectedPoints = SaturatingCast<int>(int64_t{collectedPoints} + points);
    OnPointsUpdate.InvokeAndLogErrors(collectedPoints);
}

void GameState::SetPaused(bool paused) {
    // Listeners hear of real changes, not of repeated calls.
    if (paused == isPaused)
        return;
    isPaused = paused;
    OnPauseUpdate.InvokeAndLogErrors(paused);
}

} // namespace Pellory::Streamer
