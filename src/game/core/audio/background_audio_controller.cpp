/*
 * Runs the music as one looping event and selects its section with a parameter. `currentState`
 * says which section was started last, and only `StartSequence` and `StopSequence` change it.
 * `stoppedState` holds the section for a later resume. Without an `AudioController`, the state
 * still changes but no sound is requested.
 */
#include "game/core/audio/background_audio_controller.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/preference_store.h"

namespace Pellory {

void BackgroundAudioController::OnCreate() {
    // The first component becomes the instance, and a later one doesn't replace it.
    if (!HasInstance())
        SetInstance(this);
}

void BackgroundAudioController::OnEnable() {
    if (PreferenceStore* preferences = PreferenceStore::TryInstance()) {
        preferences->MasterVolumeChanged.Add({this, &BackgroundAudioController::OnVolumeSettingsChanged});
        preferences->MusicVolumeChanged.Add({this, &BackgroundAudioController::OnVolumeSettingsChanged});
    }
}

void BackgroundAudioController::OnDisable() {
    if (PreferenceStore* preferences = PreferenceStore::TryInstance()) {
        preferences->MasterVolumeChanged.Remove({this, &BackgroundAudioController::OnVolumeSettingsChanged});
        preferences->MusicVolumeChanged.Remove({this, &BackgroundAudioController::OnVolumeSettingsChanged});
    }
}

void BackgroundAudioController::PreSingletonInstanceClear() {
    // Uses `StopSequence` directly, so `stoppedState` keeps its value.
    if (currentState != BackgroundState::INVALID)
        StopSequence();
}

void BackgroundAudioController::StartBackgroundAudio(BackgroundState newState) {
    Logging::Log("BackgroundAudioSequenceController: Start background audio in state: {0}", newState);
    // The music goes on undisturbed if the section is the same. `REALM` and `REALM_BATTLE` are
    // both 1, so a change between them does nothing.
    if (newState != BackgroundState::INVALID && newState != currentState)
        StartSequence(newState);
}

void BackgroundAudioController::StopBackgroundAudio() {
    Logging::Log("BackgroundAudioSequenceController: Stop background audio");
    // This has to come first, because `StopSequence` sets `currentState` to `INVALID`. If no music
    // is playing, `INVALID` is remembered and a later resume does nothing.
    stoppedState = currentState;
    StopSequence();
}

void BackgroundAudioController::ResumeBackgroundAudio() {
    Logging::Log("BackgroundAudioSequenceController: Attempt to resume background audio in state: {0}", currentState);
    if (stoppedState != BackgroundState::INVALID)
        StartSequence(stoppedState);
}

void BackgroundAudioController::StartSequence(BackgroundState state) {
    Logging::Log("BackgroundAudioSequenceController: Starting sequence: {0}", state);
    // `std::exchange` stores the new state and returns the old one. From `HOME` to `STORE`, the
    // old value is 3, so the event keeps running and its parameter becomes 2. From `INVALID`, the
    // event is started with 2.
    const bool wasPlaying = std::exchange(currentState, state) != BackgroundState::INVALID;
    AudioController* audio = AudioController::TryInstance();
    if (!audio)
        return;
    // The music event calls the state its location.
    const auto musicLocation = static_cast<float>(state);
    if (wasPlaying)
        audio->SetParameter(musicPlayerEventName, PARAM_NAME_MUSICLOCATION, musicLocation);
    else
        audio->PlayEvent(musicPlayerEventName, /*looping=*/true, {{PARAM_NAME_MUSICLOCATION, musicLocation}}, Volume());
}

void BackgroundAudioController::StopSequence() {
    Logging::Log("BackgroundAudioSequenceController: Stopping sequence: {0}", currentState);
    const bool wasPlaying = std::exchange(currentState, BackgroundState::INVALID) != BackgroundState::INVALID;
    if (AudioController* audio = AudioController::TryInstance(); audio && wasPlaying)
        audio->StopEvent(musicPlayerEventName);
}

float BackgroundAudioController::Volume() {
    const PreferenceStore* preferences = PreferenceStore::TryInstance();
    // The master volume isn't part of this value, because `AudioController` applies it separately.
    return preferences ? preferences->MusicVolumeAmount() : 1;
}

// Serves both settings, so it ignores the argument, which may be the master volume, and reads the
// music volume afresh.
void BackgroundAudioController::OnVolumeSettingsChanged(float /*newVolume*/) {
    if (AudioController* audio = AudioController::TryInstance(); audio && currentState != BackgroundState::INVALID)
        audio->SetVolume(musicPlayerEventName, Volume());
}

const Registration backgroundAudioController([](TypeRegistry& types) { types.Add<BackgroundAudioController>(); });

} // namespace Pellory
