#pragma once

#include "engine/math/vector.h"
#include "runtime/ref.h"

#include <optional>

namespace Engine {

class SceneNode;

/// Rejects hasty taps on something that the player can't have seen yet: on a screen that has just opened by itself, or
/// on a control that has just appeared where the player has tapped.
class TapGuard {
public:
    /// Notices if another control has appeared where the player has pressed. Must be called once in each frame.
    void NoticeReplacedControl();
    void OnPress(Vector2 screenPoint);
    /// Forgets the last press, so that it no longer causes taps near it to be rejected. Call this when a drag or a zoom
    /// begins: it can move other controls under the finger, but the player sees this.
    void AllowTapsNearLastPress() { lastPress.reset(); }
    void OnScreenOpenedItself(SceneNode& screen);

    /// Whether a tap comes too soon after a change of the screen, so that it must be ignored. `control` is null if the
    /// player taps on something without an `IClickHandler`, such as the world.
    bool IsHastyTap(const Handle<SceneNode>& control, Vector2 screenPoint) const;

private:
    struct Press {
        Vector2 point;
        double time = 0;
        /// The control that was pressed, and the list that contains it.
        Handle<SceneNode> control, list;
        /// The text on the control that was pressed.
        std::string text;
        /// The control that is now at `point`, or null. `controlChangeTime` is when this last changed, or 0 if it
        /// hasn't changed since the press.
        Handle<SceneNode> latestControlAtPoint;
        double controlChangeTime = 0;
    };

    std::optional<Press> lastPress;
    uint64_t screenVersion = 0;
    /// The screen for which `OnScreenOpenedItself` was last called. `screenOpenedTime` is when this happened.
    Handle<SceneNode> screenOpenedByGame;
    double screenOpenedTime = 0;
};

} // namespace Engine
