#pragma once

#include "localserver/core/game.h"
#include "localserver/core/player.h"

namespace LocalServer {

/// What one source file adds to the game. Defining a `Feature` in that file is enough, since it registers itself:
class Feature {
public:
    using Share = void (*)(Game&);

    explicit Feature(Share share);

    /// Adds all features to the game, in no particular order.
    static void AddAll(Game& game);
};

} // namespace LocalServer
