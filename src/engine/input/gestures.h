#pragma once

#include "engine/input/gesture_recognizer.h"

namespace Engine {

class SceneNode;

/// Feeds the recognisers each frame, after the event system.
class Gestures {
public:
    /// Whether the graphic on a node keeps a touch that begins on it, or the wheel, from the recognisers.
    /// Without an answer, it does when a press, click or drag there has a handler.
    using CaptureRule = Callback<std::optional<bool>(const SceneNode&)>;

    /// Its owner keeps it alive.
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
