#pragma once

#include "runtime/namespaces.h"

#include <memory>

namespace Engine {

class SoundClip;

/// One clip being heard. Destroying it silences it, in a moment.
class Voice {
public:
    virtual ~Voice() = default;

    /// From 0 to 1. At 0 it may wait.
    virtual void SetGain(float gain) = 0;
};

/// What makes sounds audible.
class SoundDevice {
public:
    /// The machine's speakers; null, with a line in the log, when it has none.
    static std::unique_ptr<SoundDevice> OpenSpeakers();

    virtual ~SoundDevice() = default;

    /// Throws `DataError` for a damaged clip.
    virtual std::unique_ptr<Voice> Play(const SoundClip& clip, bool loop, float gain) = 0;
};

} // namespace Engine
