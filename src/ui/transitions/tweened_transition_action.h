#pragma once

#include "ui/transitions/audio_transition_action.h"
#include "ui/transitions/transition_tween_setting.h"

namespace Nuvo {

/// Base of the transitions that animate one property of a view. If an earlier transition is still animating the same
/// part of the view, that one first jumps to its end and runs its `onEnd`.
class TweenedTransitionAction : public AudioTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onStart,
                TransitionCallback onEnd) final;

    static void Describe(Fields<TweenedTransitionAction>& fields);

    /// `revealTweenSetting` is for presenting and revealing a view, and `coverTweenSetting` for dismissing and covering
    /// it.
    TransitionTweenSetting revealTweenSetting;
    TransitionTweenSetting coverTweenSetting;

protected:
    struct Motion {
        /// Changes the view according to its visibility, from 0 (hidden) to 1 (shown). With an overshoot, the
        /// visibility goes slightly beyond this range.
        Callback<void(float)> setVisibility;
        /// Whether a view returns to its original position after it was hidden, so that a later transition finds it
        /// there. The player doesn't see this.
        bool returnsAfterHiding = false;
    };

    /// Returns the object that the transition animates. By default, it is the part of the view that transitions move:
    /// the node of `ViewController::TransitionTransform`.
    virtual const Object& AnimatedObject(ViewController& view) const;
    virtual Motion CreateMotion(TransitionType type, ViewController& view, Rect area) const = 0;
};

} // namespace Nuvo
