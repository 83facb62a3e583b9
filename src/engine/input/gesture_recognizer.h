#pragma once

#include "engine/input/input.h"
#include "runtime/enum_names.h"
#include "runtime/event.h"

namespace Engine {

NAMED_ENUM(GestureState, Possible, Began, Executing, Ended, Failed);

/// Reads a gesture from the touches that the interface leaves to the world, while `Gestures` has it.
/// The mouse counts as a finger.
class GestureRecognizer : public Object {
public:
    GestureState State() const { return state; }
    bool IsInProgress() const { return state == GestureState::Began || state == GestureState::Executing; }
    /// This frame's, with those that end in it.
    const std::vector<Pointer>& Touches() const { return touches; }
    /// The middle of the touches, on the screen.
    Vector2 Focus() const { return focus; }

    /// Otherwise neither of the two begins while the other is in progress.
    void AllowSimultaneous(GestureRecognizer& other);

    /// Also raised for each step of an executing gesture. After `Ended` or `Failed` it is silently possible again.
    Event<> onStateChanged;

protected:
    virtual void Recognize(float wheelNotches) = 0;

    void Announce(GestureState next);
    bool MayBegin() const;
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

/// Ends when one finger is lifted where it came down; fails when it wanders or another joins it.
class TapRecognizer final : public GestureRecognizer {
    void Recognize(float wheelNotches) override;

    std::optional<Vector2> start;
};

/// Announces `Possible` when a finger comes down, and fails when all are lifted without having moved.
class PanRecognizer final : public GestureRecognizer {
public:
    /// Since the step before; for the first, since the press.
    Vector2 Delta() const { return delta; }

private:
    void Recognize(float wheelNotches) override;

    Vector2 delta;
};

/// Two fingers that part or close, or the wheel.
class PinchRecognizer final : public GestureRecognizer {
public:
    /// Of this step alone; above 1 when the fingers part.
    float ScaleMultiplier() const { return scaleMultiplier; }

    /// How much of the fingers' change reaches the multiplier. The wheel has a pace of its own.
    float zoomSpeed = 1;
    /// How much the distance between the fingers must change first, in inches.
    float thresholdUnits = 0.15f;

private:
    void Recognize(float wheelNotches) override;
    void FollowFingers();
    void Step(float multiplier);

    float scaleMultiplier = 1;
    std::optional<float> distance;
    /// What is left to do of the wheel's turns, in notches.
    float turning = 0;
    double wheelRestsAt = 0;
};

} // namespace Engine
