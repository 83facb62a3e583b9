#include "observation/transactional.h"

#include "runtime/console.h"

namespace Nuvo {

TransactionScope::TransactionScope(ITransactional& target)
    : opened(&target), errorsInFlight(std::uncaught_exceptions()) {
    if (!target.BeginTransaction())
        opened = nullptr;
}

TransactionScope::~TransactionScope() noexcept(false) {
    if (!opened)
        return;
    // Throwing during stack unwinding would end the program, so an error here is only logged.
    if (std::uncaught_exceptions() > errorsInFlight)
        RunLogged(nullptr, [&] { opened->CommitTransaction(); });
    else
        opened->CommitTransaction();
}

} // namespace Nuvo
