#pragma once

#include "ui/views/transition_action.h"

namespace Nuvo {

/// The sound of a transition, for subclasses to call. It runs neither callback.
class AudioTransitionAction : public AbstractTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onWill,
                TransitionCallback onDid) override;

    static void Describe(Fields<AudioTransitionAction>& fields);

    /// An empty name plays nothing.
    std::string presentAudioEvent;
    std::string dismissAudioEvent;
};

} // namespace Nuvo
