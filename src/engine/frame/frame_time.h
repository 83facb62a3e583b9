#pragma once

#include "runtime/namespaces.h"

#include <cstdint>

namespace Engine {

/// The time of the frame loop in seconds. Unscaled time follows the clock. Game time is multiplied by the time scale,
/// and a long frame or a pause counts only as `maxDeltaTime`.
class Time {
public:
    static constexpr float fixedDeltaTime = 0.02f;
    static constexpr float maxDeltaTime = 1.0f / 3;

    static int64_t FrameCount();

    static double GameTime();
    static float DeltaTime();

    static double UnscaledTime();
    static float UnscaledDeltaTime();

    /// Returns the time since the first frame by the clock. Unlike the other times, it also changes during a frame.
    static double RealtimeSinceStartup();

    static void SetTimeScale(float scale);

private:
    friend class FrameLoop;

    static void BeginFrame();
    static void Reset();
};

} // namespace Engine
