#pragma once

#include "runtime/time_span.h"

#include <functional>
#include <optional>

namespace Engine {

/// Spreads the work of loading over several frames, so that opening a screen doesn't cause a long frame.
class LoadPace {
public:
    /// The time that loading may take in each frame, or null if it isn't limited. Once it is used up, the remaining
    /// steps wait for the next frame.
    static inline std::optional<TimeSpan> limit;

    /// Runs a step of a load at the start of a later frame.
    static void Run(std::function<void()> step);
    /// Runs a step of a load immediately. Returns false, without running it, if the loading time of this frame is used
    /// up.
    static bool TryRun(const std::function<void()>& step);
};

} // namespace Engine
