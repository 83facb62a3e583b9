#pragma once

#include "engine/frame/routine.h"
#include "runtime/callback.h"

namespace Nuvo {

/// Creates routines that run another routine, and then a callback.
class CoroutineUtility {
public:
    using IteratorCreator = Callback<Routine()>;

    /// A callback that runs when a routine has ended, but not if the routine was stopped. It receives the error that
    /// the routine threw, or null. The error isn't thrown again.
    using IteratorCompletionCallback = Completion<void(std::exception_ptr)>;

    static inline const IteratorCompletionCallback SuppressExceptionCompletionCallback;

    static Routine IteratorWithCompletionCallback(Routine routine, IteratorCompletionCallback onComplete);
    /// Waits for the next frame, and only then calls `create` and runs the routine that it returns.
    static Routine IteratorWithCompletionCallback(IteratorCreator create, IteratorCompletionCallback onComplete);
};

} // namespace Nuvo
