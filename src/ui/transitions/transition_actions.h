#pragma once

#include "ui/transitions/tweened_transition_action.h"

namespace Nuvo {

/// Fades the whole view.
class TransitionActionAlpha final : public TweenedTransitionAction {
    const Object& AnimatedObject(ViewController& view) const override;
    Motion Begin(TransitionType type, ViewController& view, Rect area) const override;
};

/// Pops it in from a point. A covered view stays tiny until it is revealed.
class TransitionActionScale final : public TweenedTransitionAction {
    Motion Begin(TransitionType type, ViewController& view, Rect area) const override;
};

/// Like pages: a view comes from the right and goes back there, and waits on the left while it is covered.
class TransitionActionSlide final : public TweenedTransitionAction {
    Motion Begin(TransitionType type, ViewController& view, Rect area) const override;
};

NAMED_ENUM(ScreenEdge, Left, Right, Top, Bottom);

/// Slides it in from an edge, and out the same way.
class TransitionActionEdge final : public TweenedTransitionAction {
public:
    static void Describe(Fields<TransitionActionEdge>& fields);

    ScreenEdge edge = ScreenEdge::Bottom;
    /// How far it travels, as a multiple of its own size.
    float offScreenBuffer = 1.1f;

private:
    Motion Begin(TransitionType type, ViewController& view, Rect area) const override;
};

} // namespace Nuvo
