#pragma once

#include "runtime/time_span.h"

#include <functional>

namespace Engine {

/// Brings work to the thread that runs the frames, which is the one that the program began on.
/// Safe on any thread. What an action throws is logged.
class MainThread {
public:
    static bool IsCurrent();

    /// At once when called on the main thread; otherwise as `Post`.
    static void Run(std::function<void()> action);

    /// At the start of the next frame, in the order of posting.
    static void Post(std::function<void()> action);

    /// Blocks until something has been posted, at most for `limit` of real time; false if nothing was.
    static bool WaitForWork(TimeSpan limit);

private:
    friend class FrameLoop;

    static void RunPosted();
    static void DropPosted();
};

} // namespace Engine
