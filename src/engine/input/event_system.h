#pragma once

#include "engine/input/handlers.h"

namespace Engine {

class TapGuard;

/// Sends the input of each frame to the handlers in the scene. This happens before the updates.
class EventSystem {
public:
    /// Returns the frontmost graphic that a pointer hits at this point of the screen. If there is no such graphic, the
    /// node in the result is null.
    static PointerHit HitAt(Vector2 screenPoint);
    /// Returns the guard against hasty taps. It is the same for all pointers.
    static TapGuard& TheTapGuard();

    /// Passes a drag on to another node, which receives all further events of the drag. A handler can call this in
    /// `OnBeginDrag`.
    static void HandOverDrag(const PointerEvent& event, Handle<SceneNode> node);

    /// Returns how far a pressed pointer must usually move before a drag begins, in pixels.
    static float DragThreshold();

    /// Returns the selected node, which receives the enter key and the back key. The selection ends when the player
    /// presses something else.
    static Handle<SceneNode> Selected();
    /// Selects a node, or none if `node` is null. If a handler calls this while the selection is changing, `node` is
    /// selected after that change.
    static void SetSelected(Handle<SceneNode> node);
    static bool IsChangingSelection();
    /// Whether a pointer can't hit the middle of this node, for example because a popup is in front of it. The enter
    /// key and typed text have no effect on a covered control.
    static bool IsCovered(const SceneNode& node);

    /// Whether the back key was pressed in this frame. Returns false if the selected control has used the key.
    static bool WasBackPressed();

private:
    friend class FrameLoop;

    static void Process();
    static void Reset();
};

} // namespace Engine
