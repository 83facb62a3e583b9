#pragma once

#include "runtime/ref.h"

namespace Nuvo {

/// Something whose notifications can be batched. While its transaction is open, changes apply at
/// once but nobody is told; the commit tells each observer once. A transaction is a flag, not a depth.
class ITransactional {
public:
    virtual ~ITransactional() = default;

    /// True when this call opened it. Only a caller that got true commits.
    virtual bool BeginTransaction() = 0;

    /// A `fake` commit keeps the changes but never announces them.
    virtual void CommitTransaction(bool fake = false) = 0;
};

/// Batches the changes of a block: `const TransactionScope transaction(storeTrx);`. It commits at
/// the block's end if it was the one to open, also when an error ends the block.
class TransactionScope {
public:
    explicit TransactionScope(ITransactional& target);
    TransactionScope(const TransactionScope&) = delete;
    TransactionScope& operator=(const TransactionScope&) = delete;
    ~TransactionScope() noexcept(false);

private:
    Handle<ITransactional> opened;
    int errorsInFlight;
};

} // namespace Nuvo
