#pragma once

#include "engine/input/gesture_recognizer.h"

namespace Engine {

class SceneNode;

/// Gives the touches of each frame to the gesture recognisers, after the `EventSystem` has handled them.
class Gestures {
public:
    /// Returns true if input on this node is for the user interface, and not for the gesture recognisers. If the result
    /// is null, this depends on whether the node, or one of its ancestors, handles presses, clicks or drags.
    using CaptureRule = Callback<std::optional<bool>(const SceneNode&)>;

    /// Adds a recogniser. This doesn't keep the recogniser alive, so its owner must do so.
    static void Add(Handle<GestureRecognizer> recognizer);
    static void Remove(const Handle<GestureRecognizer>& recognizer);
    static const std::vector<Handle<GestureRecognizer>>& All();

    static void SetCaptureRule(CaptureRule rule);

private:
    friend class FrameLoop;

    static void Process();
    static void Reset();
};

} // namespace Engine
