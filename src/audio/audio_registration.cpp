/*
 * Makes the audio components known to the registry. `AudioEmitterUI` also lists methods, because
 * XML calls them by name. A string given to `Method` is the name that XML has to use, so renaming
 * one breaks the views that call it.
 */
#include "audio/audio_registration.h"

#include "audio/audio_button_event_cue.h"
#include "audio/audio_emitter_ui.h"
#include "audio/base_audio_controller.h"
#include "audio/sound_engine_proxy.h"
#include "engine/data/type_registry.h"

namespace Nuvo {

void RegisterAudioTypes(TypeRegistry& registry) {
    registry.Add<BaseAudioController>().Add<SoundEngineInit>().Add<SoundEngineProxy>().Add<AudioButtonEventCue>();
    registry.Add<AudioEmitterUI>()
        .Method("PlayEvent", &AudioEmitterUI::PlayEvent)
        .Method("PlayOneshot", &AudioEmitterUI::PlayOneshot)
        .Method("PlayLoopingEvent", &AudioEmitterUI::PlayLoopingEvent)
        .Method("StopEvent", &AudioEmitterUI::StopEvent)
        .Method("CueEvent", &AudioEmitterUI::CueEvent)
        .Method("CueAndRetainEvent", &AudioEmitterUI::CueAndRetainEvent);
}

} // namespace Nuvo
