#pragma once

#include "engine/frame/task.h"

#include <functional>

namespace Engine {

/// A few threads for reading and writing tables. Start work from the main thread; its task ends
/// there, in a later frame, and the work's captures are dropped there too.
class WorkerPool {
public:
    /// The task fails with what `work` throws.
    static Ref<Task> Run(std::function<void()> work);

    /// Calls `work(0)` to `work(count - 1)` side by side, starting them in that order. The task
    /// ends when all have, and fails with the first error.
    static Ref<Task> ForEach(int count, std::function<void(int)> work);

    /// Blocks until no work is left. The tasks still end in the next frame.
    static void WaitUntilIdle();
};

} // namespace Engine
