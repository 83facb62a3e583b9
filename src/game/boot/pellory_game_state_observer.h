#pragma once

#include "observation/observer_controller.h"
#include "observation/simple_observable.h"

#include <functional>

namespace Pellory {

struct GameState;

/// Hands the member "game_state" of any answer to every store that holds a slice of it.
class PelloryGameStateObserver : public Object, public IObserver {
public:
    /// Hears each game state before the stores do.
    static inline SimpleObservable<const GameState*> gameStateObservable;

    /// A store that throws leaves those after it as they were.
    static void OnGameStateUpdate(const GameState& gameState);

    void StartObservation() override;
    void StartLateObservation() override {}
    void StopObservation() override;

private:
    void NoteWhatRuns();

    /// A whole state lists all that runs, but may be older than what the stores have heard since it was asked for.
    std::vector<std::function<void(GameState&)>> corrections;
};

} // namespace Pellory
