#include "observation/transactional.h"

#include "runtime/console.h"

namespace Nuvo {

TransactionScope::TransactionScope(ITransactional& target)
    : openedTarget(&target), errorsInFlightAtStart(std::uncaught_exceptions()) {
    // If a transaction is already open, the code that has opened it will commit it.
    if (!target.BeginTransaction())
        openedTarget = nullptr;
}

TransactionScope::~TransactionScope() noexcept(false) {
    if (!openedTarget)
        return;
    // During stack unwinding, an error is only logged, because throwing it would end the program.
    if (std::uncaught_exceptions() > errorsInFlightAtStart)
        RunAndLogErrors(/*context=*/nullptr, [&] { openedTarget->CommitTransaction(); });
    else
        openedTarget->CommitTransaction();
}

} // namespace Nuvo
