#pragma once

#include "engine/input/input.h"
#include "runtime/ref.h"

namespace Engine {

class Camera;
class SceneNode;

/// The node that the pointer hits at a point of the screen.
struct PointerHit {
    Handle<SceneNode> node;
    /// The camera that shows the node. Null for an overlay canvas.
    Handle<Camera> camera;
    Vector3 worldPosition;
};

/// An event of the mouse or a finger, as handlers receive it. Positions are in screen pixels.
struct PointerEvent {
    int pointerId = Pointer::mouseId;
    Vector2 position;
    /// The movement since the previous frame.
    Vector2 delta;
    PointerHit hit;

    Vector2 pressPosition;
    /// The node that the pointer hit when it was pressed. During a drag, use the camera in this field to convert
    /// positions.
    PointerHit pressHit;
    /// How many quick presses of the mouse there were at this point. 2 means a double click. Taps with a finger aren't
    /// counted.
    int clickCount = 0;
    bool isDragging = false;

    /// How far the wheel was turned, in notches. y is positive if the player has turned it away from themselves.
    Vector2 scrollDelta;
};

} // namespace Engine
