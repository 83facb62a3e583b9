#pragma once

#include "runtime/time_span.h"

#include <functional>

namespace Engine {

/// Runs actions on the main thread, which is the program's first thread and runs the frames. These functions can be
/// called on any thread. If an action throws, the error is logged.
class MainThread {
public:
    static bool IsCurrent();

    /// Runs the action immediately if this is called on the main thread. Otherwise, does the same as `Post`.
    static void Run(std::function<void()> action);

    /// Runs the action at the start of the next frame. Actions run in the order in which they were posted.
    static void Post(std::function<void()> action);

    /// Blocks until there is a posted action, but no longer than `limit`. Returns whether there is one.
    static bool WaitForWork(TimeSpan limit);

private:
    friend class FrameLoop;

    static void RunPosted();
    static void DropPosted();
};

} // namespace Engine
