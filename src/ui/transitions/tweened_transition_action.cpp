#include "ui/transitions/tweened_transition_action.h"

#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

namespace Nuvo {

void TweenedTransitionAction::Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onWill,
                                     TransitionCallback onDid) {
    onWill.InvokeIfSet();
    if (!IsDefined(type))
        return onDid.InvokeIfSet();
    AudioTransitionAction::Invoke(type, view, area, {}, {});

    const Object& animated = AnimatedObject(view);
    Tweens::KillAllOf(animated);
    view.SetVisible(true);

    const bool shows = IsShowTransition(type);
    const Motion motion = Begin(type, view, area);
    const auto advance = [=](float progress) { motion.show(shows ? progress : 1 - progress); };
    const auto finish = [=] {
        motion.show(shows || motion.endsAtHome ? 1 : 0);
        onDid.InvokeIfSet();
    };
    advance(0);
    (shows ? revealTweenSetting : coverTweenSetting).To(advance).WithTarget(animated).OnKill(finish);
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
