/*
 * Passes calls on to the sound instance and remembers which parameters were set, so that
 * `ResetParameters` can put exactly these to 0.
 */
#include "audio/sound_engine_event_instance.h"

namespace Nuvo {

void SoundEngineEventInstance::Stop(StopMode mode) {
    instance->Stop(mode == StopMode::IMMEDIATE ? SoundStop::Immediate : SoundStop::FadeOut);
}

void SoundEngineEventInstance::SetLocation(const SceneNode& node, Vector3 offset) {
    instance->placement = node.LocalToWorld();
    // The offset is added in world axes, so the node's rotation and scale don't affect it.
    instance->placement.origin += offset;
}

void SoundEngineEventInstance::SetParameter(const std::string& parameterName, float value) {
    instance->SetParameter(parameterName, value);
    parametersSet.Add(parameterName);
}

void SoundEngineEventInstance::ResetParameters() {
    for (const std::string& parameterName : parametersSet)
        instance->SetParameter(parameterName, 0);
}

} // namespace Nuvo
