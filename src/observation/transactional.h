#pragma once

#include "runtime/ref.h"

namespace Nuvo {

/// An object whose notifications can be combined. While its transaction is open, changes take effect at once, but
/// observers are only notified at the commit, and only once. Transactions don't nest.
class ITransactional {
public:
    virtual ~ITransactional() = default;

    /// Opens a transaction. Returns false if one is already open. Only the caller that has opened the transaction may
    /// commit it.
    virtual bool BeginTransaction() = 0;

    /// Ends the transaction and notifies the observers. With `fake`, the changes stay, but observers are never notified
    /// of them.
    virtual void CommitTransaction(bool fake = false) = 0;
};

/// Combines the changes that are made in a block into one transaction: `const TransactionScope transaction(storeTrx);`.
/// The transaction is committed at the end of the block, even if an exception ends the block. If a transaction is
/// already open, the scope neither opens nor commits one.
class TransactionScope {
public:
    explicit TransactionScope(ITransactional& target);
    TransactionScope(const TransactionScope&) = delete;
    TransactionScope& operator=(const TransactionScope&) = delete;
    ~TransactionScope() noexcept(false);

private:
    Handle<ITransactional> openedTarget;
    int errorsInFlightAtStart;
};

} // namespace Nuvo
