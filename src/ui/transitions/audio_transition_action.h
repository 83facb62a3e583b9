#pragma once

#include "ui/views/transition_action.h"

namespace Nuvo {

/// Base of the transitions that play a sound when a view is presented or dismissed. Its `Invoke` only plays the sound.
/// The subclass must run the callbacks.
class AudioTransitionAction : public AbstractTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onStart,
                TransitionCallback onEnd) override;

    static void Describe(Fields<AudioTransitionAction>& fields);

    /// Names of sound events. An empty name plays no sound.
    std::string presentAudioEvent;
    std::string dismissAudioEvent;
};

} // namespace Nuvo
