#pragma once

#include "runtime/ref.h"

namespace Nuvo {

/// An object whose notifications can be combined. While its transaction is open, changes take effect at once, but
/// observers are only notified at the commit, and only once. Transactions don't nest.
class ITransactional {
public:
    virtual ~ITransactional() = default;

    /// Returns true if this call opened the transaction. Only the caller that got true commits it.
    virtual bool BeginTransaction() = 0;

    /// With `fake`, the changes stay, but observers are never notified of them.
    virtual void CommitTransaction(bool fake = false) = 0;
};

/// Puts the changes that are made in a block into one transaction: `const TransactionScope transaction(storeTrx);`. If
/// it opened the transaction, it commits it at the end of the block, even when an exception ends the block.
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
