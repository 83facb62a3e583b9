#pragma once

#include "ui/transitions/tweened_transition_action.h"

namespace Nuvo {

/// Fades the whole view in or out.
class TransitionActionAlpha final : public TweenedTransitionAction {
    const Object& AnimatedObject(ViewController& view) const override;
    Motion CreateMotion(TransitionType type, ViewController& view, Rect area) const override;
};

/// Scales the view up from a hundredth of its size, or back down. A covered view stays that small until it is revealed.
class TransitionActionScale final : public TweenedTransitionAction {
    Motion CreateMotion(TransitionType type, ViewController& view, Rect area) const override;
};

/// Slides views like pages. A presented view comes in from the right, and leaves to the right when it is dismissed. A
/// covered view leaves to the left, and comes back from there when it is revealed.
class TransitionActionSlide final : public TweenedTransitionAction {
    Motion CreateMotion(TransitionType type, ViewController& view, Rect area) const override;
};

NAMED_ENUM(ScreenEdge, Left, Right, Top, Bottom);

/// Slides the view in from one edge of the screen, or out to the same edge.
class TransitionActionEdge final : public TweenedTransitionAction {
public:
    static void Describe(Fields<TransitionActionEdge>& fields);

    ScreenEdge edge = ScreenEdge::Bottom;
    /// How far the view slides, as a multiple of its own width or height.
    float offScreenBuffer = 1.1f;

private:
    Motion CreateMotion(TransitionType type, ViewController& view, Rect area) const override;
};

} // namespace Nuvo
