#pragma once

#include "engine/input/input.h"
#include "engine/scene/scene_node.h"

#include <functional>

namespace Engine {

/// Simulates the player's fingers, mouse and keyboard. Each action also runs the frames that it takes.
class InputDriver {
public:
    explicit InputDriver(std::function<void()> runFrame) : runFrame(std::move(runFrame)) {}

    /// Returns the screen point at which the middle of the node's rectangle is drawn. For a node without a rectangle,
    /// this is the node's position.
    static Vector2 PointOf(const SceneNode& node);
    /// Whether a tap on the middle of the node would hit the node or something inside it.
    static bool CanReach(const SceneNode& node);
    /// Whether a tap on this point would be ignored, because the control there has only just appeared.
    static bool IsTapIgnored(Vector2 point);

    void Press(Vector2 point, int pointerId = Pointer::mouseId);
    void MoveTo(Vector2 point, int pointerId = Pointer::mouseId);
    void Release(Vector2 point, int pointerId = Pointer::mouseId);

    void Tap(Vector2 point);
    /// Taps on the middle of the node, even if something covers the node there. The game can reject taps on things that
    /// have only just appeared, so this first waits until it accepts the tap, for 60 frames at most.
    void Tap(const SceneNode& node);
    /// Drags with the mouse, and holds it still before releasing the button.
    void Drag(Vector2 from, Vector2 to);
    /// Drags with the mouse, and releases the button while the mouse is still moving.
    void Fling(Vector2 from, Vector2 to);
    /// Puts two fingers side by side on the screen, and changes the distance between them.
    void Pinch(Vector2 center, float fromDistance, float toDistance);
    /// Turns the mouse wheel. Positive notches turn it away from the player.
    void Scroll(Vector2 point, float notches);

    void Type(std::string text);
    void PressKey(Key key, bool shift = false, bool control = false);

private:
    void Stroke(Vector2 from, Vector2 to);

    std::function<void()> runFrame;
};

} // namespace Engine
