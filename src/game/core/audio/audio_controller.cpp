/*
 * Keeps the master volume equal to the player's stored setting. While enabled, the controller
 * listens for changes of the setting and for the application's return from a pause, when it
 * applies the stored value again. Enabling doesn't apply the stored volume by itself, so
 * `SetInitialMasterVolume` has to be called for that.
 */
#include "game/core/audio/audio_controller.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "game/core/stores/preference_store.h"

namespace Pellory {

void AudioController::SetInitialMasterVolume() {
    if (const PreferenceStore* preferences = PreferenceStore::TryInstance())
        ChangeMasterVolume(preferences->MasterVolumeAmount());
}

void AudioController::OnApplicationResumed() {
    // Ends the controller's pause, because a paused controller refuses to change the volume. The engine itself might
    // end the pause too late.
    OnPauseChanged(false);
    // Catches up with a change of the setting that was refused during the pause.
    SetInitialMasterVolume();
}

void AudioController::OnEnable() {
    if (PreferenceStore* preferences = PreferenceStore::TryInstance())
        preferences->MasterVolumeChanged.Add({this, &AudioController::OnMasterVolumeChanged});
    if (BaseApplication* application = BaseApplication::TryInstance())
        application->OnApplicationResumed.Add({this, &AudioController::OnApplicationResumed});
}

void AudioController::OnDisable() {
    // Each removal names the same object and method as in `OnEnable`, so that it matches the
    // handler added there.
    if (PreferenceStore* preferences = PreferenceStore::TryInstance())
        preferences->MasterVolumeChanged.Remove({this, &AudioController::OnMasterVolumeChanged});
    if (BaseApplication* application = BaseApplication::TryInstance())
        application->OnApplicationResumed.Remove({this, &AudioController::OnApplicationResumed});
}

const Registration audioController([](TypeRegistry& types) { types.Add<AudioController>(); });

} // namespace Pellory
