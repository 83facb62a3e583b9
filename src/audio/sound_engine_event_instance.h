/*
 * Adapts a `SoundInstance` to the interface `BaseAudioEventInstance`, mostly by forwarding, so
 * that callers don't depend on the sound engine.
 */
#pragma once

#include "audio/base_audio_event_instance.h"
#include "engine/sound/sound_instance.h"
#include "runtime/hash_set.h"

namespace Nuvo {

class SoundEngineEventInstance final : public BaseAudioEventInstance {
public:
    // `instance` must not be null, because the methods use it without a check.
    SoundEngineEventInstance(std::string name, Ref<SoundInstance> instance)
        : BaseAudioEventInstance(std::move(name)), instance(std::move(instance)) {}

    void Start() override { instance->Start(); }
    void Stop(StopMode mode) override;
    void SetLocation(const SceneNode& node, Vector3 offset = {}) override;
    void SetParameter(const std::string& parameterName, float value) override;
    void SetVolume(float volume) override { instance->SetVolume(volume); }
    void TriggerCue() override { instance->Cue(); }
    void Release() override { instance->Release(); }
    // The cast needs both enums to give the same number to the same state, so don't reorder
    // `PlaybackState` alone.
    PlaybackState GetPlaybackState() const override { return static_cast<PlaybackState>(instance->State()); }
    bool IsOneShot() const override { return instance->GetEvent().IsOneShot(); }
    void ResetParameters() override;

private:
    Ref<SoundInstance> instance;
    HashSet<std::string> parametersSet;
};

} // namespace Nuvo
