#pragma once

#include "runtime/namespaces.h"

#include <cstdint>

namespace Engine {

/// The frame loop's time in seconds, which stands still during a frame. Game time is scaled, and
/// counts a long frame or a pause as at most `maxDeltaTime`; unscaled time follows the clock.
class Time {
public:
    static constexpr float fixedDeltaTime = 0.02f;
    static constexpr float maxDeltaTime = 1.0f / 3;

    static int64_t FrameCount();

    static double GameTime();
    static float DeltaTime();

    static double UnscaledTime();
    static float UnscaledDeltaTime();

    /// Since the first frame, by the clock at this instant.
    static double RealtimeSinceStartup();

    static void SetTimeScale(float scale);

private:
    friend class FrameLoop;

    static void BeginFrame();
    static void Reset();
};

} // namespace Engine
