#include "audio/audio_button_event_cue.h"

#include "audio/base_audio_controller.h"
#include "runtime/fields.h"

namespace Nuvo {

void AudioButtonEventCue::OnPointerDown(const PointerEvent&) {
    eventFired = eventName;
    isPressed = true;
    if (BaseAudioController* controller = BaseAudioController::TryInstance())
        controller->PlayEvent(eventName, true);
}

void AudioButtonEventCue::OnPointerUp(const PointerEvent& event) {
    isPressed = false;
    const std::optional<std::string> fired = std::exchange(eventFired, std::nullopt);
    BaseAudioController* controller = BaseAudioController::TryInstance();
    if (!controller)
        return;
    if (fired && !event.isDragging)
        controller->CueEvent(*fired, false);
    else
        controller->StopEvent(eventName);
}

void AudioButtonEventCue::OnDisable() {
    if (isPressed)
        OnPointerUp({});
}

void AudioButtonEventCue::Describe(Fields<AudioButtonEventCue>& fields) {
    fields.Add("eventName", &AudioButtonEventCue::eventName);
}

} // namespace Nuvo
