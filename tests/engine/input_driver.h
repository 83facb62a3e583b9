#pragma once

#include "engine/input/input.h"
#include "engine/scene/scene_node.h"

#include <functional>

namespace Engine {

/// Acts as a player does, through `Input`, running the frames that each action takes.
class InputDriver {
public:
    explicit InputDriver(std::function<void()> runFrame) : runFrame(std::move(runFrame)) {}

    /// Where the middle of a node's rectangle, or a plain node itself, shows on the screen.
    static Vector2 PointOf(const SceneNode& node);
    /// Whether a tap there would land on the node or on something inside it.
    static bool CanReach(const SceneNode& node);
    /// Whether what lies there is so new that it hears no tap yet.
    static bool IsUnseen(Vector2 point);

    void Press(Vector2 point, int pointerId = Pointer::mouseId);
    void MoveTo(Vector2 point, int pointerId = Pointer::mouseId);
    void Release(Vector2 point, int pointerId = Pointer::mouseId);

    void Tap(Vector2 point);
    /// Hits whatever is in front there, as a finger would, and as late as one who has seen it.
    void Tap(const SceneNode& node);
    /// Comes to rest before it lets go.
    void Drag(Vector2 from, Vector2 to);
    /// Lets go on the move.
    void Fling(Vector2 from, Vector2 to);
    /// Two fingers side by side, from one distance apart to another.
    void Pinch(Vector2 center, float fromDistance, float toDistance);
    /// Positive notches are away from the player.
    void Scroll(Vector2 point, float notches);

    void Type(std::string text);
    void PressKey(Key key, bool shift = false, bool control = false);

private:
    void Stroke(Vector2 from, Vector2 to);

    std::function<void()> runFrame;
};

} // namespace Engine
