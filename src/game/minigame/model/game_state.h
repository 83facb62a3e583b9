#pragma once

#include "game/minigame/model/item_type.h"
#include "runtime/event.h"
#include "runtime/object.h"

namespace Pellory::Streamer {

/// One run of the game, as all that plays along with it sees it.
class GameState : public Object {
public:
    /// May fall below 0.
    int CollectedPoints() const { return collectedPoints; }
    void CollectPoints(int points);

    int TargetPoints() const { return targetPoints; }
    void SetTargetPoints(int points) { targetPoints = points; }
    bool LevelWon() const { return collectedPoints >= targetPoints; }

    /// While it is paused nothing moves, spawns or counts, and taps are ignored.
    bool IsPaused() const { return isPaused; }
    void SetPaused(bool paused);

    void NotifyItemSpawned(ItemType type) const { OnEmojiSpawned.InvokeLogged(type); }
    void ActivateBonus() const { OnBonusActivated.InvokeLogged(); }

    Event<bool> OnPauseUpdate;
    /// With the new total.
    Event<int> OnPointsUpdate;
    Event<> OnBonusActivated;
    Event<ItemType> OnEmojiSpawned;

private:
    int collectedPoints = 0;
    int targetPoints = 0;
    bool isPaused = false;
};

} // namespace Pellory::Streamer
