#pragma once

#include "engine/math/vector.h"
#include "runtime/ref.h"

#include <optional>

namespace Engine {

class SceneNode;

/// Keeps a hasty tap from what nobody has seen yet: a screen that opens unasked hears nothing for its first half
/// second, nor does a control that has taken another's place, there under the finger. The next of a list, which
/// says the same, hears all but a double tap, and so does the world beneath a control that has gone.
class TapGuard {
public:
    /// Once a frame: notices when something else comes to lie where the player pressed.
    void Watch();
    void OnPress(Vector2 screenPoint);
    /// Whoever has moved a list or the world means what comes to lie there.
    void OnDrag() { spot.reset(); }
    void OnSurprise(SceneNode& screen);

    /// An empty `control` stands for what takes no clicks, such as the world.
    bool Rejects(const Handle<SceneNode>& control, Vector2 screenPoint) const;

private:
    struct Spot {
        Vector2 point;
        double time = 0;
        /// What was there at the press, in which list, and what it said.
        Handle<SceneNode> pressed, list;
        std::string words;
        /// What is there now, and since when.
        Handle<SceneNode> occupant;
        double changeTime = 0;
    };

    std::optional<Spot> spot;
    uint64_t screenVersion = 0;
    /// The screen that was last to open unasked, and when.
    Handle<SceneNode> surprise;
    double surpriseTime = 0;
};

} // namespace Engine
