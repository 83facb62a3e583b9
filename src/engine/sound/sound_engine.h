#pragma once

#include "engine/sound/sound_instance.h"

namespace Engine {

/// Plays sound events by path. It is silent until it is given a device, and otherwise behaves the
/// same without one. An unknown path throws `KeyNotFoundError`.
class SoundEngine {
public:
    /// Reads the banks, which otherwise happens on first use. Throws `DataError` for a faulty one.
    static void Initialize();
    static bool IsInitialized();

    /// For the sounds that start from now on. It is closed when the engine shuts down.
    static void SetDevice(std::unique_ptr<SoundDevice> device);

    static SoundEvent GetEvent(std::string_view path);
    /// Not yet started.
    static Ref<SoundInstance> CreateInstance(std::string_view path);
    /// Those that are starting, playing or fading, oldest first.
    static std::vector<Ref<SoundInstance>> AudibleInstances();

    /// The master bus, "bus:/", scales all others.
    static float BusVolume(std::string_view bus);
    static void SetBusVolume(std::string_view bus, float volume);

    /// Sounds play on unheard.
    static bool IsMuted();
    static void SetMuted(bool muted);

    /// Every frame does this. While the program is paused none runs, and this silences the sounds.
    static void ApplyGains();

    /// Kept only, like an instance's.
    static void SetListenerPlacement(const Affine& placement);

private:
    friend class SoundInstance;

    static SoundDevice* Device();
    static float GainOfBus(const std::string& bus);
    static void KeepWhileAudible(SoundInstance& instance);
    static void JoinFrameLoop();
    static void Update();
    static void Reset();
};

} // namespace Engine
