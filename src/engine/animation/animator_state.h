#pragma once

#include "engine/math/animation_curve.h"
#include "engine/scene/scene_node.h"

namespace Engine {

NAMED_ENUM(AnimatedProperty, Position, Rotation, Scale);

/// Moves one property of a node away from where it was when the state began, by `by` times the
/// curve, which runs from 0 to 1 over the state. For a scale, `by` is a fraction of it.
struct AnimationTrack {
    Handle<SceneNode> node;
    AnimatedProperty property = AnimatedProperty::Position;
    Vector3 by;
    AnimationCurve curve = AnimationCurve::Linear();

    static void Describe(Fields<AnimationTrack>& fields);
};

/// Calls a registered method of the components on the animator's node, with `text` and `number`.
struct AnimationEvent {
    /// Seconds into the state.
    float time = 0;
    std::string method;
    std::string text;
    int number = 0;

    static void Describe(Fields<AnimationEvent>& fields);
};

struct AnimatorState {
    std::string name;
    float length = 1;
    bool loop = false;
    /// A trigger that leads here from any state, or a bool that does from a loop or from another bool's
    /// state; "!Walk" for one that is off.
    std::string on;
    /// Where it leads at its end. Without one it loops, or holds its last pose.
    std::string next;
    /// Seconds in which the pose that it finds turns into its own, so that nothing jumps. No longer than `length`.
    float fade = 0;
    /// A float parameter that shifts the tracks of a loop, so that a crowd does not move in step.
    std::string offset;
    std::vector<AnimationTrack> tracks;
    std::vector<AnimationEvent> events;

    static void Describe(Fields<AnimatorState>& fields);
};

} // namespace Engine
