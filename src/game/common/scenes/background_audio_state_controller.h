#pragma once

#include "game/core/audio/background_audio_controller.h"

namespace Pellory {

/// Selects the background music according to where the player is, such as at home or in the shop. In places that have
/// no music of their own, the current music continues.
class BackgroundAudioStateController final : public SingletonBehaviour<BackgroundAudioStateController> {
public:
    void SetInStore(bool value);
    void SetInMiniGame(bool value);

protected:
    void OnStart() override;

private:
    void OnSceneChanged();
    void UpdateRealmState();
    BackgroundState DetermineState() const;
    void UpdateBackgroundState() const;

    /// True until the home or the realm is shown for the first time.
    bool isLoading = true;
    bool inHome = false;
    bool inRealm = false;
    bool inStore = false;
    bool inMiniGame = false;
    bool realmInBattle = false;
};

} // namespace Pellory
