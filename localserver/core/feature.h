#pragma once

#include "localserver/core/game.h"
#include "localserver/core/player.h"

namespace LocalServer {

/// Adds the calls, members and events of one source file to the game. It is enough to define a `Feature` in that file:
///
///     const Feature feature([](Game& game) {
///         game.AddMember({.key = "door_color"});
///         game.AddCall("game/user/paint_door/", PaintDoor);
///     });
class Feature {
public:
    /// A function that adds what one source file contributes.
    using Registration = void (*)(Game&);

    explicit Feature(Registration registration);

    /// Adds all features to the game, in no particular order.
    static void AddAll(Game& game);
};

} // namespace LocalServer
