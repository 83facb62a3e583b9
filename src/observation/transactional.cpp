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
    // During stack unwinding, an error is only logged, because throwing it would end the program.
    if (std::uncaught_exceptions() > errorsInFlight)
        RunLogged(nullptr, [&] { opened->CommitTransaction(); });
    else
        opened->CommitTransaction();
}

} // namespace Nuvo
