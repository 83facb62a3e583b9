#pragma once

#include "engine/sound/sound_instance.h"

namespace Engine {

/// Plays sound events, which are identified by their paths. Without a sound device, nothing can be heard, but
/// everything else works in the same way. Functions that get an unknown path throw `KeyNotFoundError`.
class SoundEngine {
public:
    /// Reads all sound banks. Without this call, they are read when they are first needed. Throws `DataError` if a bank
    /// is invalid.
    static void Initialize();
    static bool IsInitialized();

    /// Sets the device for all sounds that start from now on, and silences those that are playing. The device is closed
    /// when the engine shuts down.
    static void SetDevice(std::unique_ptr<SoundDevice> device);

    static SoundEvent GetEvent(std::string_view path);
    /// Creates an instance of a sound event. It must be started separately.
    static Ref<SoundInstance> CreateInstance(std::string_view path);
    /// Returns the instances that are starting, playing or fading out, with the oldest first.
    static std::vector<Ref<SoundInstance>> AudibleInstances();

    /// Returns the volume of a bus. The volume of the master bus, "bus:/", also applies to all other buses.
    static float BusVolume(std::string_view bus);
    static void SetBusVolume(std::string_view bus, float volume);

    /// Whether all sounds are muted. Muted sounds still start and end as usual.
    static bool IsMuted();
    static void SetMuted(bool muted);

    /// Applies the current volumes to all sounds. This happens in every frame. While the program is paused, there are
    /// no frames, so the main loop calls this function to silence the sounds.
    static void ApplyGains();

    /// Stores the listener's position. It doesn't affect the sounds.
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
