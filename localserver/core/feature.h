#pragma once

#include "localserver/core/game.h"
#include "localserver/core/player.h"

namespace LocalServer {

/// A file's share of the game. Defining one is all that it takes to add it:
///
///     const Feature errands([](Game& game) {
///         game.AddMember({.key = "errands"});
///         game.AddCall("game/errands/start/", StartErrand);
///     });
class Feature {
public:
    using Share = void (*)(Game&);

    explicit Feature(Share share);

    /// In no particular order.
    static void AddAll(Game& game);
};

} // namespace LocalServer
