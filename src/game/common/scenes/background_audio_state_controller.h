#pragma once

#include "game/core/audio/background_audio_controller.h"

namespace Pellory {

/// Chooses the section of the music from where the player is. Anywhere unforeseen, the music plays on as it was.
class BackgroundAudioStateController final : public SingletonBehaviour<BackgroundAudioStateController> {
public:
    void SetInStore(bool value);
    void SetInMiniGame(bool value);

protected:
    void OnStart() override;

private:
    void OnSceneChanged();
    void UpdateRealmState();
    BackgroundState WantedState() const;
    void UpdateBackgroundState() const;

    /// Until the home or the realm has first run.
    bool isLoading = true;
    bool inHome = false;
    bool inRealm = false;
    bool inStore = false;
    bool inMiniGame = false;
    bool realmInBattle = false;
};

} // namespace Pellory
