#pragma once

#include "audio/base_audio_controller.h"
#include "foundation/singletons/derived_singleton.h"

namespace Pellory {

/// Plays the game's sounds at the master volume that the player has chosen, as in
/// `AudioController::Play("stinger.reward.open")`.
class AudioController final : public DerivedSingleton<AudioController, BaseAudioController> {
public:
    /// Applies the stored volume, if the preferences exist.
    void SetInitialMasterVolume();

    std::vector<std::string> GetBankNames() const override { return {"Music", "Interface"}; }

protected:
    std::string AssetBundleEventMapName() const override { return "Core/Audio/AudioEvents"; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnMasterVolumeChanged(float newVolume) { ChangeMasterVolume(newVolume); }
    void OnApplicationResumed();
};

} // namespace Pellory
