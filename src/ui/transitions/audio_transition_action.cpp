/*
 * Plays the sound event that belongs to presenting or dismissing a view. Other transition types
 * and empty names stay silent. The callbacks are unnamed parameters because they aren't run here:
 * `TweenedTransitionAction::Invoke` passes empty ones and runs its own.
 */
#include "ui/transitions/audio_transition_action.h"

#include "audio/base_audio_controller.h"
#include "runtime/fields.h"

namespace Nuvo {

void AudioTransitionAction::Invoke(TransitionType type, ViewController&, Rect, TransitionCallback, TransitionCallback) {
    if (type == TransitionType::Present && !presentAudioEvent.empty())
        BaseAudioController::Play(presentAudioEvent);
    else if (type == TransitionType::Dismiss && !dismissAudioEvent.empty())
        BaseAudioController::Play(dismissAudioEvent);
}

void AudioTransitionAction::Describe(Fields<AudioTransitionAction>& fields) {
    fields.Add("presentAudioEvent", &AudioTransitionAction::presentAudioEvent)
        .Add("dismissAudioEvent", &AudioTransitionAction::dismissAudioEvent);
}

} // namespace Nuvo
