#include "ui/transitions/tweened_transition_action.h"

#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

namespace Nuvo {

void TweenedTransitionAction::Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onStart,
                                     TransitionCallback onEnd) {
    onStart.InvokeIfSet();
    const bool isKnownType = IsDefined(type);
    if (!isKnownType)
        return onEnd.InvokeIfSet();
    // The base class only plays the sound. The callbacks are called here.
    AudioTransitionAction::Invoke(type, view, area, /*onStart=*/{}, /*onEnd=*/{});

    const Object& animated = AnimatedObject(view);
    Tweens::KillAllOf(animated);
    view.SetVisible(true);

    const bool isShowing = IsShowTransition(type);
    const Motion motion = CreateMotion(type, view, area);
    const auto advance = [=](float progress) { motion.setVisibility(isShowing ? progress : 1 - progress); };
    const auto onTweenEnd = [=] {
        // Some motions return a hidden view to its original position, so that a later transition finds it there.
        // The player doesn't see this, because `ViewManager` makes the view invisible or removes it in the same frame.
        motion.setVisibility(isShowing || motion.returnsAfterHiding ? 1 : 0);
        onEnd.InvokeIfSet();
    };
    advance(/*progress=*/0);
    const TransitionTweenSetting& setting = isShowing ? revealTweenSetting : coverTweenSetting;
    setting.To(advance).WithTarget(animated).OnKill(onTweenEnd);
}

const Object& TweenedTransitionAction::AnimatedObject(ViewController& view) const {
    return view.TransitionTransform().Node();
}

void TweenedTransitionAction::Describe(Fields<TweenedTransitionAction>& fields) {
    fields.Inherit<AudioTransitionAction>()
        .Add("revealTweenSetting", &TweenedTransitionAction::revealTweenSetting)
        .Add("coverTweenSetting", &TweenedTransitionAction::coverTweenSetting);
}

} // namespace Nuvo
