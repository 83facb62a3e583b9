#pragma once

#include <functional>
#include <vector>

namespace Pellory {

struct GameState;

/// The player's whole state, from the moment it is asked for. It replaces what the stores hold, so that the game goes
/// on as after a restart; but stores only take updates, and may meanwhile hear of something newer.
class AwaitedGameState {
public:
    /// Takes note of what the stores hold.
    AwaitedGameState();

    /// Adds null for whatever the state leaves out, and what has changed since it was asked for.
    void TurnIntoUpdate(GameState& state) const;

private:
    std::vector<std::function<void(GameState&)>> slices;
};

} // namespace Pellory
