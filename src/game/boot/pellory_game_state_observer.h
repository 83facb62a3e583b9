#pragma once

#include "net/response_hook.h"
#include "observation/observer_controller.h"
#include "observation/simple_observable.h"
#include "runtime/dictionary.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

class AccessibleTechTree;
struct GameState;

/// Passes the member "game_state" of the server's answers to the stores. When a session is resumed, the answer contains
/// the whole game state. Newer data that has arrived since the client sent the request is then kept.
class PelloryGameStateObserver : public Object, public IObserver {
public:
    /// Its observers receive each game state before the stores do.
    static inline SimpleObservable<const GameState*> gameStateObservable;

    /// Passes the game state to the stores. If a store throws, the stores after it don't receive the game state.
    static void OnGameStateUpdate(const GameState& gameState);

    void StartObservation() override;
    void StartLateObservation() override {}
    void StopObservation() override;

private:
    struct Change {
        Value value;
        /// The server's time when it sent this value. Null until the whole answer has been read, because only then is
        /// the time known.
        std::optional<int64_t> time = {};
    };

    void OnTechTreeUpdated(const Ref<AccessibleTechTree>& tables);

    void OnGameStateAnswer(const Ref<GameState>& gameState, const std::optional<RequestView>& request);
    /// Adds a hook that remembers the values of the member `memberKey` while the client waits for the whole game state,
    /// because they may be newer than that game state. `changesSinceRequest` contains them as `changeName`.
    void RememberChanges(const std::string& memberKey, const std::string& changeName);
    /// Turns a whole game state into an update. Most stores keep the rows that an update lacks, so this adds a default
    /// value, usually null, for rows that no longer exist. Also takes newer values that the client has already
    /// received.
    void MergeNewerChangesInto(GameState& state);

    /// The parameters of the latest request for the whole game state. Null once its answer has arrived.
    std::optional<DictionaryRef> awaitedRequestParameters;
    /// The changes that arrive while the client waits for the whole game state. The keys are names such as
    /// "user_heroes", or "user_heroes.12" for a single row.
    Dictionary<std::string, Change> changesSinceRequest;
    /// The server's time in the latest answer or push.
    int64_t serverTime = 0;
};

} // namespace Pellory
