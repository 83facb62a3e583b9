#pragma once

#include "engine/input/input.h"
#include "runtime/enum_names.h"
#include "runtime/event.h"

namespace Engine {

NAMED_ENUM(GestureState, Possible, Began, Executing, Ended, Failed);

/// Recognises a gesture from the touches that the user interface doesn't use. It works only while it is added to
/// `Gestures`. A pressed mouse counts as a touch.
class GestureRecognizer : public Object {
public:
    GestureState State() const { return state; }
    bool IsInProgress() const { return state == GestureState::Began || state == GestureState::Executing; }
    /// Returns the touches of this frame, including those that end in it.
    const std::vector<Pointer>& Touches() const { return touches; }
    /// Returns the average position of the touches. Without any touch, this is the last position of the pointer.
    Vector2 Focus() const { return focus; }

    /// Lets this gesture and `other` be in progress at the same time. By default, a gesture can't begin while another
    /// one is in progress.
    void AllowSimultaneous(GestureRecognizer& other);

    /// Invoked when the state changes, and at each step of a gesture that is in progress. The return to `Possible`
    /// doesn't invoke it.
    Event<> onStateChanged;

protected:
    virtual void Recognize(float wheelNotches) = 0;

    void EnterState(GestureState next);
    bool IsBlockedByAnother() const;
    int CountTouches(PointerPhase phase) const;
    int CountTouchesDown() const;

private:
    friend class Gestures;

    void Follow(const std::vector<Pointer>& current, float wheelNotches);

    GestureState state = GestureState::Possible;
    std::vector<Pointer> touches;
    Vector2 focus;
    std::vector<Handle<GestureRecognizer>> companions;
};

/// Recognises a tap with one finger, unless the `TapGuard` rejects it. The state becomes `Ended` when the finger is
/// lifted. It becomes `Failed` if the finger moves too far, or if another finger is added.
class TapRecognizer final : public GestureRecognizer {
    void Recognize(float wheelNotches) override;

    std::optional<Vector2> start;
};

/// Recognises a pan, which is a movement of one or more fingers over the screen. Until the pan begins, each press of a
/// finger invokes `onStateChanged` with the state `Possible`.
class PanRecognizer final : public GestureRecognizer {
public:
    /// Returns the movement since the previous frame. In the frame in which the pan begins, this is the movement since
    /// the press.
    Vector2 Delta() const { return delta; }

private:
    void Recognize(float wheelNotches) override;

    Vector2 delta;
};

/// Recognises a zoom, with two fingers or with the mouse wheel.
class PinchRecognizer final : public GestureRecognizer {
public:
    /// Returns the factor by which the latest movement of the fingers or the wheel zooms. It is greater than 1 if the
    /// fingers move apart.
    float ScaleMultiplier() const { return scaleMultiplier; }

    /// How strongly a change of the distance between the fingers affects the scale. This has no effect on the wheel.
    float zoomSpeed = 1;
    /// By how much the distance between the fingers must change before the gesture begins, in inches.
    float thresholdUnits = 0.15f;

private:
    void Recognize(float wheelNotches) override;
    void FollowFingers();
    void ApplyPartOfPendingNotches();
    void Zoom(float multiplier);

    float scaleMultiplier = 1;
    std::optional<float> distance;
    /// The turns of the wheel that have not been applied yet, in notches.
    float pendingNotches = 0;
    double wheelGestureEnd = 0;
};

} // namespace Engine
