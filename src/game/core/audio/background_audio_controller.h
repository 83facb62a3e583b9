#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// The values of the parameter that selects a section of the music. `INVALID` means that no music is playing.
NAMED_ENUM(BackgroundState, INVALID = -1, LOADING = 0, REALM = 1, REALM_BATTLE = 1, STORE = 2, HOME = 3, MINIGAME = 4);

/// Plays the game's music at the volume that the player has chosen. Create this component after the stores.
class BackgroundAudioController final : public SingletonBehaviour<BackgroundAudioController> {
public:
    static constexpr const char* PARAM_NAME_MUSICLOCATION = "MusicLocation";
    static constexpr const char* musicPlayerEventName = "music.player";

    BackgroundState CurrentState() const { return currentState; }

    /// Starts the section of the music for `newState`. If the music is already playing, it changes to this section.
    void StartBackgroundAudio(BackgroundState newState);
    void StopBackgroundAudio();
    /// Starts the section of the music again that `StopBackgroundAudio` has stopped.
    void ResumeBackgroundAudio();

    void PreSingletonInstanceClear() override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void StartSequence(BackgroundState state);
    void StopSequence();
    static float Volume();
    void OnVolumeSettingsChanged(float newVolume);

    BackgroundState currentState = BackgroundState::INVALID;
    BackgroundState stoppedState = BackgroundState::INVALID;
};

} // namespace Pellory
