#pragma once

#include "engine/frame/task.h"

#include <functional>

namespace Engine {

/// Runs work on a few other threads, for example to read and write tables. Only the main thread may start work. The
/// `Task` of the work ends on the main thread in a later frame, and the objects that the work has captured are
/// destroyed there.
class WorkerPool {
public:
    /// Runs `work` on another thread. If it throws, the task fails with this error.
    static Ref<Task> Run(std::function<void()> work);

    /// Calls `work(0)` to `work(count - 1)` in parallel, and starts them in this order. The task ends when all of them
    /// have ended, and fails with the first error.
    static Ref<Task> ForEach(int count, std::function<void(int)> work);

    /// Blocks until the other threads have finished all work. The tasks that `Run` and `ForEach` have returned don't
    /// end before the next frame.
    static void WaitUntilIdle();
};

} // namespace Engine
