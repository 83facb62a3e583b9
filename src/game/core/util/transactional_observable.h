#pragma once

#include "observation/simple_observable.h"
#include "observation/transactional.h"

#include <optional>
#include <tuple>

namespace Pellory {

/// A set of observers that are notified only once for each transaction. If `NotifyObservers` is called several times
/// during the transaction, the observers receive the values of the last call. Derive a class from this if several of
/// its fields can change in one transaction.
template <class... Args>
class TransactionalObservable : public Object, public virtual IObservable<Args...>, public ITransactional {
public:
    using Observer = ObserverCallback<Args...>;

    void Observe(const Observer& callback) override { callbacks.Observe(callback); }
    void RemoveObservation(const Observer& callback) override { callbacks.RemoveObservation(callback); }
    bool HasObserver(const Observer& callback) const override { return callbacks.HasObserver(callback); }
    void ClearObservation() { callbacks.ClearObservation(); }
    int Count() const { return callbacks.Count(); }

    /// How many times the observers have been notified.
    uint32_t TransactionCount() const { return transactionCount; }

    bool BeginTransaction() override { return !std::exchange(isInTransaction, true); }

    /// Ends the transaction. If the observers should have been notified during it, they are notified now, unless `fake`
    /// is true.
    void CommitTransaction(bool fake = false) override {
        isInTransaction = false;
        if (const auto values = std::exchange(pendingValues, std::nullopt); values && !fake)
            std::apply([&](const Args&... each) { NotifyObserversSafe(each...); }, *values);
    }

    /// Notifies the observers. If one of them throws, the others are not notified, and the exception reaches the
    /// caller.
    void NotifyObservers(Observed<Args>... values) {
        if (BeginNotification(values...))
            callbacks.NotifyObservers(values...);
    }

    /// Notifies the observers. If one of them throws, the exception is logged, and the others are still notified.
    void NotifyObserversSafe(Observed<Args>... values) {
        if (BeginNotification(values...))
            callbacks.NotifyObserversSafe(values...);
    }

    void IncrementTransactionCount() {
        if (!isInTransaction)
            ++transactionCount;
    }

private:
    /// Returns whether to notify the observers now. During a transaction, returns false and stores the values for the
    /// commit.
    bool BeginNotification(Observed<Args>... values) {
        if (isInTransaction)
            pendingValues.emplace(values...);
        if (isInTransaction || Count() == 0)
            return false;
        IncrementTransactionCount();
        return true;
    }

    SimpleObservable<Args...> callbacks;
    /// The values of the last notification in the current transaction. The commit releases them. Otherwise, an object
    /// that passes itself to its observers would keep itself alive.
    std::optional<std::tuple<Args...>> pendingValues;
    uint32_t transactionCount = 0;
    bool isInTransaction = false;
};

} // namespace Pellory
