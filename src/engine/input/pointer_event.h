#pragma once

#include "engine/input/input.h"
#include "runtime/ref.h"

namespace Engine {

class Camera;
class SceneNode;

/// What lies under a screen point.
struct PointerHit {
    Handle<SceneNode> node;
    /// Null on an overlay canvas.
    Handle<Camera> camera;
    Vector3 worldPosition;
};

/// The mouse or a finger as a handler sees it, in screen pixels.
struct PointerEvent {
    int pointerId = Pointer::mouseId;
    Vector2 position;
    /// Since the frame before.
    Vector2 delta;
    PointerHit hit;

    Vector2 pressPosition;
    /// Its camera is the one for conversions during a drag.
    PointerHit pressHit;
    /// 2 for the second of two quick presses on one spot, and so on.
    int clickCount = 0;
    bool isDragging = false;

    /// In notches; y is positive away from the player.
    Vector2 scrollDelta;
};

} // namespace Engine
