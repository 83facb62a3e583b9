#pragma once

#include "engine/scene/scene_node.h"

#include <string>

namespace Nuvo {

enum class StopMode { ALLOW_FADEOUT, IMMEDIATE };
enum class PlaybackState { PLAYING, SUSTAINING, STOPPED, STARTING, STOPPING };

/// One playback of a sound event, which the caller controls directly.
class BaseAudioEventInstance : public Object {
public:
    explicit BaseAudioEventInstance(std::string name) : name(std::move(name)) {}

    virtual void Start() = 0;
    virtual void Stop(StopMode mode) = 0;
    virtual void SetLocation(const SceneNode& node, Vector3 offset = {}) = 0;
    virtual void SetParameter(const std::string& parameterName, float value) = 0;
    virtual void SetVolume(float volume) = 0;
    /// Makes the event play its last part. An event with `SoundEvent::sustain` waits for this when its first part has
    /// ended.
    virtual void TriggerCue() = 0;
    virtual void Release() = 0;
    virtual PlaybackState GetPlaybackState() const = 0;
    virtual bool IsOneShot() const = 0;
    /// Resets all parameters that were changed with `SetParameter` to 0.
    virtual void ResetParameters() = 0;

    const std::string name;
};

} // namespace Nuvo
