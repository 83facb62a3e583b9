#pragma once

#include "engine/math/vector.h"
#include "runtime/ref.h"

#include <optional>

namespace Engine {

class SceneNode;

/// Keeps a hasty second tap from what nobody has seen yet: a control that has taken another's place under the finger
/// hears nothing for its first half second.
class TapGuard {
public:
    /// Once a frame: notices when something else comes to lie where the player pressed.
    void Watch();
    void OnPress(const Handle<SceneNode>& control, Vector2 screenPoint);
    void OnDrag() { spot.reset(); }

    bool Rejects(const Handle<SceneNode>& control, Vector2 screenPoint) const;

private:
    struct Spot {
        Vector2 point;
        Handle<SceneNode> control;
        /// What is there now, and since when if that is not the control.
        Handle<SceneNode> occupant;
        std::optional<double> changeTime;
    };

    std::optional<Spot> spot;
    uint64_t screenVersion = 0;
};

} // namespace Engine
