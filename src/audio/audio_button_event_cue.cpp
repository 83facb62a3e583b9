#include "audio/audio_button_event_cue.h"

#include "audio/base_audio_controller.h"
#include "runtime/fields.h"

namespace Nuvo {

void AudioButtonEventCue::OnPointerDown(const PointerEvent&) {
    eventFired = eventName;
    isPressed = true;
    if (BaseAudioController* controller = BaseAudioController::TryInstance())
        controller->PlayEvent(eventName, /*looping=*/true);
}

void AudioButtonEventCue::OnPointerUp(const PointerEvent& event) {
    isPressed = false;
    // This can be null, because `OnPointerExit` clears `eventFired`.
    const std::optional<std::string> startedSound = std::exchange(eventFired, std::nullopt);
    BaseAudioController* controller = BaseAudioController::TryInstance();
    if (!controller)
        return;
    // `CueEvent` lets the sound play its last part, and `StopEvent` fades it out.
    const bool isClick = startedSound && !event.isDragging;
    if (isClick)
        controller->CueEvent(*startedSound, /*keepInstance=*/false);
    else
        controller->StopEvent(eventName);
}

void AudioButtonEventCue::OnDisable() {
    if (isPressed)
        OnPointerUp(/*event=*/{});
}

void AudioButtonEventCue::Describe(Fields<AudioButtonEventCue>& fields) {
    fields.Add("eventName", &AudioButtonEventCue::eventName);
}

} // namespace Nuvo
