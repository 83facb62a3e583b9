#pragma once

#include "engine/math/vector.h"
#include "runtime/ref.h"

#include <array>
#include <optional>

namespace Engine {

class SceneNode;

/// Keeps a hasty second tap from what nobody has seen yet: a control that has taken another's place under the finger
/// hears nothing for its first half second. One that says the same, as the next of a list does, hears all but a double
/// tap.
class TapGuard {
public:
    /// Once a frame: notices when something else comes to lie where the player pressed.
    void Watch();
    void OnPress(Vector2 screenPoint);
    void OnDrag() { spot.reset(); }

    bool Rejects(const Handle<SceneNode>& control, Vector2 screenPoint) const;

private:
    struct Spot {
        Vector2 point;
        double time = 0;
        /// What was there and around it at the press, row by row.
        /// Whoever taps a neighbour that stays knows what it is.
        std::array<Handle<SceneNode>, 9> controls;
        std::string words;
        /// What is there now, and since when if something else was there at the press.
        Handle<SceneNode> occupant;
        std::optional<double> changeTime;
    };

    std::optional<Spot> spot;
    uint64_t screenVersion = 0;
};

} // namespace Engine
