#pragma once

#include "runtime/namespaces.h"

#include <memory>

namespace Engine {

class SoundClip;

/// A clip that is being played. Destroying this object stops the clip after a very short fade.
class Voice {
public:
    virtual ~Voice() = default;

    /// Sets the volume, from 0 to 1. While it is 0, the device may pause the clip.
    virtual void SetGain(float gain) = 0;
};

/// An output through which sounds can be heard, such as the speakers.
class SoundDevice {
public:
    /// Opens the speakers of the machine. If there are none, logs a message and returns null.
    static std::unique_ptr<SoundDevice> OpenSpeakers();

    virtual ~SoundDevice() = default;

    /// Starts playing a clip. Throws `DataError` if the clip is damaged.
    virtual std::unique_ptr<Voice> Play(const SoundClip& clip, bool loop, float gain) = 0;
};

} // namespace Engine
