#pragma once

#include "engine/tween/tween.h"
#include "ui/widgets/widget.h"

namespace Nuvo {

/// One animated property. An end that data leaves out is the property's neutral value.
struct TransitionTrack {
    static void Describe(Fields<TransitionTrack>& fields);

    std::optional<Vector3> start;
    std::optional<Vector3> end;
    float duration = 0.4f;
    AnimationCurve curve;
};

/// Moves, scales and turns a node, by default its own: towards the end values while a condition
/// holds, and otherwise towards the start values.
class TransitionWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    /// From wherever the target is now.
    void PlayTransition(bool towardsEnd);

    static void Describe(Fields<TransitionWidget>& fields);
    static void Wire(TransitionWidget& widget);

    WidgetConditionDataKey activateTransitionDataKey;
    Handle<SceneNode> targetObject;

private:
    void UpdateTransition();

    /// Only those that data gives are animated.
    std::optional<TransitionTrack> position;
    std::optional<TransitionTrack> scale;
    /// In degrees.
    std::optional<TransitionTrack> rotation;
    std::vector<Tween> storedTweens;
};

} // namespace Nuvo
