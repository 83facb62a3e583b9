#pragma once

#include "engine/tween/tween.h"
#include "ui/widgets/widget.h"

namespace Nuvo {

/// The animation of a node's position, scale or rotation. If `start` or `end` is missing in the XML, it is 1 for the
/// scale, and 0 for the position and the rotation.
struct TransitionTrack {
    static void Describe(Fields<TransitionTrack>& fields);

    std::optional<Vector3> start;
    std::optional<Vector3> end;
    float duration = 0.4f;
    AnimationCurve curve;
};

/// Moves, scales and rotates a node, by default its own, according to a condition for the widget data. When the
/// condition is true, the node changes to the `end` values of the animations, and otherwise to the `start` values.
class TransitionWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    /// Moves the node from its current state to the `end` values if `towardsEnd` is true, and otherwise to the `start`
    /// values.
    void PlayTransition(bool towardsEnd);

    static void Describe(Fields<TransitionWidget>& fields);
    static void Wire(TransitionWidget& widget);

    WidgetConditionDataKey activateTransitionDataKey;
    Handle<SceneNode> targetObject;

private:
    void UpdateTransition();

    /// The animations of the position, the scale and the rotation. A property without an animation in the XML does not
    /// change.
    std::optional<TransitionTrack> positionTrack;
    std::optional<TransitionTrack> scaleTrack;
    /// The angles are in degrees.
    std::optional<TransitionTrack> rotationTrack;
    std::vector<Tween> storedTweens;
};

} // namespace Nuvo
