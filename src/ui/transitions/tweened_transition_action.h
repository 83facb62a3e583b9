#pragma once

#include "ui/transitions/audio_transition_action.h"
#include "ui/transitions/transition_tween_setting.h"

namespace Nuvo {

/// A transition that moves one property of a view between hidden and shown. One that is still
/// running on the same object first jumps to its end and reports that it is done.
class TweenedTransitionAction : public AudioTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onWill,
                TransitionCallback onDid) final;

    static void Describe(Fields<TweenedTransitionAction>& fields);

    /// For presenting and revealing, and for dismissing and covering.
    TransitionTweenSetting revealTweenSetting;
    TransitionTweenSetting coverTweenSetting;

protected:
    struct Motion {
        /// From 0 for hidden to 1 for shown, and a little beyond with an overshoot.
        Callback<void(float)> show;
        /// Whether it ends as it is when shown, whichever way it went.
        bool endsAtHome = false;
    };

    /// The view's transition transform, unless overridden.
    virtual const Object& AnimatedObject(ViewController& view) const;
    virtual Motion Begin(TransitionType type, ViewController& view, Rect area) const = 0;
};

} // namespace Nuvo
