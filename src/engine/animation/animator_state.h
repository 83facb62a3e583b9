#pragma once

#include "engine/math/animation_curve.h"
#include "engine/scene/scene_node.h"

namespace Engine {

NAMED_ENUM(AnimatedProperty, Position, Rotation, Scale);

/// Animates one property of a node while a state is playing. The property gets its normal value plus `by` times the
/// value of `curve`. The curve's time runs from 0 to 1 over the length of the state. For a scale, `by` is a fraction of
/// the normal scale.
struct AnimationTrack {
    Handle<SceneNode> node;
    AnimatedProperty property = AnimatedProperty::Position;
    Vector3 by;
    AnimationCurve curve = AnimationCurve::Linear();

    static void Describe(Fields<AnimationTrack>& fields);
};

/// Calls the method with the name `method` on the components of the animator's node, with the arguments `text` and
/// `number`. The method must be registered in the `TypeRegistry`.
struct AnimationEvent {
    /// When the event runs, in seconds from the beginning of the state. If the state loops, the event runs in each
    /// repetition.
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
    /// The name of the parameter that starts this state. A trigger starts it at any time. A bool starts it only if the
    /// current state loops or was itself started by a bool. With "!Walk", this state starts when the bool "Walk" is
    /// off.
    std::string startCondition;
    /// The name of the state that follows when this one ends. If it is empty, this state repeats if `loop` is true, and
    /// otherwise keeps its last pose.
    std::string next;
    /// Seconds during which the pose of the previous state gradually changes into the pose of this state, so that
    /// nothing jumps. This should not be longer than `length`.
    float fade = 0;
    /// The name of a float parameter. Its value shifts the tracks in time, as a fraction of `length`. So the characters
    /// of a crowd don't all move in the same way at the same time.
    std::string offset;
    std::vector<AnimationTrack> tracks;
    std::vector<AnimationEvent> events;

    static void Describe(Fields<AnimatorState>& fields);
};

} // namespace Engine
