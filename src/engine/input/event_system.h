#pragma once

#include "engine/input/handlers.h"

namespace Engine {

class TapGuard;

/// Turns each frame's `Input` into calls of the handlers in the scene, before any update.
class EventSystem {
public:
    /// The front graphic under a screen point.
    static PointerHit HitAt(Vector2 screenPoint);
    /// That of all pointers.
    static TapGuard& Guard();

    /// For `OnBeginDrag`: the drag begins at another node instead, and goes on there whatever becomes of this one.
    static void HandOverDrag(const PointerEvent& event, Handle<SceneNode> node);

    /// How many pixels a press may wander and still be a tap.
    static float DragThreshold();

    /// The node that keys go to. A press outside it clears the selection.
    static Handle<SceneNode> Selected();
    /// Asked for by a handler of another change, it happens after that one.
    static void SetSelected(Handle<SceneNode> node);
    static bool IsChangingSelection();
    /// Whether something else lies over a control, which then hears no keys.
    static bool IsCovered(const SceneNode& node);

    /// Whether the back key went down this frame, and the selected control had no use for it.
    static bool WasBackPressed();

private:
    friend class FrameLoop;

    static void Process();
    static void Reset();
};

} // namespace Engine
