#pragma once

#include "engine/scene/scene_node.h"

#include <string>

namespace Nuvo {

enum class StopMode { ALLOW_FADEOUT, IMMEDIATE };
enum class PlaybackState { PLAYING, SUSTAINING, STOPPED, STARTING, STOPPING };

/// One playing of a sound, for a caller that steers it itself.
class BaseAudioEventInstance : public Object {
public:
    explicit BaseAudioEventInstance(std::string name) : name(std::move(name)) {}

    virtual void Start() = 0;
    virtual void Stop(StopMode mode) = 0;
    virtual void SetLocation(const SceneNode& node, Vector3 offset = {}) = 0;
    virtual void SetParameter(const std::string& parameterName, float value) = 0;
    virtual void SetVolume(float volume) = 0;
    /// Lets a held sound go on to its tail.
    virtual void TriggerCue() = 0;
    virtual void Release() = 0;
    virtual PlaybackState GetPlaybackState() const = 0;
    virtual bool IsOneShot() const = 0;
    /// Puts every parameter that was set back to 0.
    virtual void ResetParameters() = 0;

    const std::string name;
};

} // namespace Nuvo
