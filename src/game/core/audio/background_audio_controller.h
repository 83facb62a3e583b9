#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// The values of the music's parameter, which chooses its section. `INVALID` is silence.
NAMED_ENUM(BackgroundState, INVALID = -1, LOADING = 0, REALM = 1, REALM_BATTLE = 1, STORE = 2, HOME = 3, MINIGAME = 4);

/// Plays the one piece of music, at the player's music volume. Create it after the stores.
class BackgroundAudioController final : public SingletonBehaviour<BackgroundAudioController> {
public:
    static constexpr const char* PARAM_NAME_MUSICLOCATION = "MusicLocation";
    static constexpr const char* musicPlayerEventName = "music.player";

    BackgroundState CurrentState() const { return currentState; }

    /// Music that is playing changes its section without starting again.
    void StartBackgroundAudio(BackgroundState newState);
    void StopBackgroundAudio();
    /// In the state in which it was last stopped.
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
