#pragma once

#include "engine/sound/sound_instance.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace Nuvo {

struct SoundEngineNotInitialized : Error {
    SoundEngineNotInitialized() : Error("") {}
};

/// A group of sounds that share a volume.
struct SoundBus {
    void SetVolume(float volume) const;

    std::string path;
};

/// Gives the audio controller access to the sound engine. If the engine cannot start, the error is logged, and all
/// functions except `IsInitialized` throw `SoundEngineNotInitialized`. The proxy tries to start it again after the
/// application was paused and has resumed.
class SoundEngineProxy final : public UnregisteredSingletonBehaviour<SoundEngineProxy> {
public:
    /// Starts the sound engine if it has not started yet. Returns false if it cannot start.
    static bool IsInitialized();
    static void CheckInitialized();

    /// This function and `CreateInstance` throw `KeyNotFoundError` for an unknown path.
    static SoundEvent GetEventDescription(std::string_view path);
    static Ref<SoundInstance> CreateInstance(std::string_view path);
    static SoundBus GetBus(std::string path);

    /// Sets the position of the sound engine's only listener.
    static void SetListenerLocation(const SceneNode& node);

protected:
    void OnCreate() override;
    void OnPauseChanged(bool paused) override;

private:
    static void OnInitializationFailed(const std::exception& error, const std::string& errorKey);
    static void ForgetFailure() { isInitializationFailed = false; }

    static inline bool isInitializationFailed = false;
};

/// Starts the sound engine in the first scene, so that the first sound does not have to wait for it.
class SoundEngineInit final : public Component {
protected:
    void OnCreate() override;
};

} // namespace Nuvo
