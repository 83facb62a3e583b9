#pragma once

#include "engine/frame/routine.h"
#include "runtime/callback.h"

namespace Nuvo {

/// Wraps routines so that a callback learns how they ended.
class CoroutineUtility {
public:
    using IteratorCreator = Callback<Routine()>;

    /// Gets the error that ended the routine, which goes no further, or null. That includes the error of
    /// a nested routine, since the outer one would otherwise wait for ever. A routine that is stopped
    /// reports nothing.
    using IteratorCompletionCallback = Completion<void(std::exception_ptr)>;

    static inline const IteratorCompletionCallback SuppressExceptionCompletionCallback;

    static Routine IteratorWithCompletionCallback(Routine routine, IteratorCompletionCallback onComplete);
    /// Creates the routine one frame after the start.
    static Routine IteratorWithCompletionCallback(IteratorCreator create, IteratorCompletionCallback onComplete);
};

} // namespace Nuvo
