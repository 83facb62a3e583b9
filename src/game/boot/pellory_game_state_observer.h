#pragma once

#include "observation/observer_controller.h"
#include "observation/simple_observable.h"
#include "runtime/dictionary.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

class AccessibleTechTree;
struct GameState;

/// Hands the member "game_state" of any answer to every store that holds a slice of it. The answer to a resume has the
/// player's whole state. It replaces what the stores hold, but for what has changed since it was asked for.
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
    struct Change {
        Value value;
        /// When the server wrote it. Only the end of an answer tells.
        std::optional<int64_t> time = {};
    };

    void OnTechTreeUpdated(const Ref<AccessibleTechTree>& tables);

    /// Takes note of what any other answer, or a push, says of the slice by that key.
    void Watch(const std::string& key, const std::string& slice);
    /// Names what the whole state leaves out, and keeps what is newer.
    void TurnIntoUpdate(GameState& state);

    /// The parameters by which the last whole state was asked for, until it comes.
    std::optional<ValueDictionary> awaited;
    /// What has come since, by slice ("user_heroes") and by row ("user_heroes.12").
    Dictionary<std::string, Change> changes;
    /// When the server wrote the last answer.
    int64_t serverTime = 0;
};

} // namespace Pellory
