#pragma once

#include "game/boot/awaited_game_state.h"
#include "observation/observer_controller.h"
#include "observation/simple_observable.h"

#include <optional>

namespace Pellory {

class AccessibleTechTree;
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
    void OnTechTreeUpdated(const Ref<AccessibleTechTree>& tables);

    std::optional<AwaitedGameState> awaited;
};

} // namespace Pellory
