#pragma once

#include "game/minigame/model/item_type.h"
#include "runtime/event.h"
#include "runtime/object.h"

namespace Pellory::Streamer {

/// The state of one run of the streamer game. The view, the items and the hints of the run share it.
class GameState : public Object {
public:
    /// The points collected in this run. Tapping bad items can bring them below 0.
    int CollectedPoints() const { return collectedPoints; }
    void CollectPoints(int points);

    int TargetPoints() const { return targetPoints; }
    void SetTargetPoints(int points) { targetPoints = points; }
    bool LevelWon() const { return collectedPoints >= targetPoints; }

    /// Whether the run is paused. During a pause, items neither move nor spawn, the remaining time stands still, and
    /// taps are ignored.
    bool IsPaused() const { return isPaused; }
    void SetPaused(bool paused);

    void NotifyItemSpawned(ItemType type) const { OnEmojiSpawned.InvokeAndLogErrors(type); }
    void ActivateBonus() const { OnBonusActivated.InvokeAndLogErrors(); }

    Event<bool> OnPauseUpdate;
    /// Invoked when the player collects points. Passes their new total.
    Event<int> OnPointsUpdate;
    Event<> OnBonusActivated;
    Event<ItemType> OnEmojiSpawned;

private:
    int collectedPoints = 0;
    int targetPoints = 0;
    bool isPaused = false;
};

} // namespace Pellory::Streamer
