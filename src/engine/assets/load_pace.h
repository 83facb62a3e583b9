#pragma once

#include "runtime/time_span.h"

#include <functional>
#include <optional>

namespace Engine {

/// Spreads loads over frames, so that a screen that opens does not hold one up.
class LoadPace {
public:
    /// What the loads of one frame may take, of real time, before the rest waits for the next frame. Nothing waits
    /// without a limit, which only a window sets.
    static inline std::optional<TimeSpan> limit;

    /// Runs a step of a load at the start of a following frame.
    static void Run(std::function<void()> step);
    /// Runs a step at once, or not at all when the loads of this frame have had their time.
    static bool TryRun(const std::function<void()>& step);
};

} // namespace Engine
