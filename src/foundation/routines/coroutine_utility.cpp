#include "foundation/routines/coroutine_utility.h"

namespace Nuvo {

// Runs the routine, and then the callback. "Iterator" stands for a routine here.
Routine CoroutineUtility::IteratorWithCompletionCallback(Routine routine, IteratorCompletionCallback onComplete) {
    std::exception_ptr error;
    try {
        co_await std::move(routine);
    } catch (const std::exception&) {
        error = std::current_exception();
    }
    onComplete.RunOnce(error);
}

Routine CoroutineUtility::IteratorWithCompletionCallback(IteratorCreator create,
                                                         IteratorCompletionCallback onComplete) {
    co_await NextFrame();
    co_await IteratorWithCompletionCallback(Routine::From(create), std::move(onComplete));
}

} // namespace Nuvo
