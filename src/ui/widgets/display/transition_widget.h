#pragma once

#include "engine/tween/tween.h"
#include "ui/widgets/widget.h"

namespace Nuvo {

/// Moves, scales and turns a node, by default its own: towards the end values while a condition
/// holds, and otherwise towards the start values.
class TransitionWidget : public Widget {
public:
    /// One animated property. Only those that data gives are animated.
    template <class T>
    struct Track {
        static void Describe(Fields<Track>& fields);

        T start;
        T end;
        float duration = 0.4f;
        AnimationCurve curve;
    };

    void Setup(const ValueList& arguments = {}) override;

    /// From wherever the target is now.
    void PlayTransition(bool towardsEnd);

    static void Describe(Fields<TransitionWidget>& fields);
    static void Wire(TransitionWidget& widget);

    WidgetConditionDataKey activateTransitionDataKey;
    Handle<SceneNode> targetObject;

private:
    struct ScaleTrack : Track<Vector2> {
        ScaleTrack() { start = end = Vector2::One(); }
    };

    void UpdateTransition();

    std::optional<Track<Vector2>> position;
    std::optional<ScaleTrack> scale;
    /// In degrees.
    std::optional<Track<Vector3>> rotation;
    std::vector<Tween> storedTweens;
};

} // namespace Nuvo
