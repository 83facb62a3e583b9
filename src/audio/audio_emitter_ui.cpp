/*
 * Passes the calls of views on to the shared audio controller, after `IsPlayerEnabled` has
 * confirmed that there is one. While the component is disabled, `StopEvent` is dropped too, so a
 * looping sound that already plays goes on.
 */
#include "audio/audio_emitter_ui.h"

#include "audio/base_audio_controller.h"

namespace Nuvo {

bool AudioEmitterUI::IsPlayerEnabled() const {
    return IsEnabled() && BaseAudioController::TryInstance();
}

void AudioEmitterUI::PlayEvent(const std::string& eventName, bool looping) {
    if (IsPlayerEnabled())
        BaseAudioController::Instance().PlayEvent(eventName, looping);
}

void AudioEmitterUI::StopEvent(const std::string& eventName) {
    if (IsPlayerEnabled())
        BaseAudioController::Instance().StopEvent(eventName);
}

void AudioEmitterUI::Cue(const std::string& eventName, bool keepInstance) {
    if (IsPlayerEnabled())
        BaseAudioController::Instance().CueEvent(eventName, keepInstance);
}

} // namespace Nuvo
