#pragma once

#include "engine/sound/sound_instance.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace Nuvo {

struct SoundEngineNotInitialized : Error {
    SoundEngineNotInitialized() : Error("") {}
};

/// Sounds that share a volume.
struct SoundBus {
    void SetVolume(float volume) const;

    std::string path;
};

/// The audio controller's road to the sound engine. When the engine cannot start, that is reported
/// once, and every call throws `SoundEngineNotInitialized` until the application next resumes.
class SoundEngineProxy final : public UnregisteredSingletonBehaviour<SoundEngineProxy> {
public:
    /// Starts the engine if need be.
    static bool IsInitialized();
    static void CheckInitialized();

    /// An unknown path throws `KeyNotFoundError`.
    static SoundEvent GetEventDescription(std::string_view path);
    static Ref<SoundInstance> CreateInstance(std::string_view path);
    static SoundBus GetBus(std::string path);

    /// The engine has a single listener.
    static void SetListenerLocation(const SceneNode& node);

protected:
    void OnCreate() override;
    void OnPauseChanged(bool paused) override;

private:
    static void Fail(const std::exception& error, const std::string& errorKey);
    static void ForgetFailure() { isInitializationFailed = false; }

    static inline bool isInitializationFailed = false;
};

/// Stands in the first scene, so that the first sound need not wait for the engine to start.
class SoundEngineInit final : public Component {
protected:
    void OnCreate() override;
};

} // namespace Nuvo
