#pragma once

#include "observation/simple_observable.h"
#include "observation/transactional.h"

#include <optional>
#include <tuple>

namespace Pellory {

/// A set of observers that hears a transaction's notifications as one, at the commit, with the values
/// of the last. A model derives from it so that an update of many fields is announced once.
template <class... Args>
class TransactionalObservable : public Object, public virtual IObservable<Args...>, public ITransactional {
public:
    using Observer = ObserverCallback<Args...>;

    void Observe(const Observer& callback) override { callbacks.Observe(callback); }
    void RemoveObservation(const Observer& callback) override { callbacks.RemoveObservation(callback); }
    bool HasObserver(const Observer& callback) const override { return callbacks.HasObserver(callback); }
    void ClearObservation() { callbacks.ClearObservation(); }
    int Count() const { return callbacks.Count(); }

    /// How many notifications have reached observers.
    uint32_t TransactionCount() const { return transactionCount; }

    bool BeginTransaction() override { return !std::exchange(isInTransaction, true); }

    /// Notifies safely, however the notification was asked for.
    void CommitTransaction(bool fake = false) override {
        isInTransaction = false;
        if (const auto values = std::exchange(pending, std::nullopt); values && !fake)
            std::apply([&](const Args&... each) { NotifyObserversSafe(each...); }, *values);
    }

    /// An observer that throws ends the pass, and its error reaches the caller.
    void NotifyObservers(Observed<Args>... values) {
        if (BeginPass(values...))
            callbacks.NotifyObservers(values...);
    }

    /// An observer that throws is logged, and the others still run.
    void NotifyObserversSafe(Observed<Args>... values) {
        if (BeginPass(values...))
            callbacks.NotifyObserversSafe(values...);
    }

    void IncrementTransactionCount() {
        if (!isInTransaction)
            ++transactionCount;
    }

private:
    /// False when the values must wait for the commit, or when nobody would hear them.
    bool BeginPass(Observed<Args>... values) {
        if (isInTransaction)
            pending.emplace(values...);
        if (isInTransaction || Count() == 0)
            return false;
        IncrementTransactionCount();
        return true;
    }

    SimpleObservable<Args...> callbacks;
    /// Let go at the commit, so that a model which announces itself does not own itself.
    std::optional<std::tuple<Args...>> pending;
    uint32_t transactionCount = 0;
    bool isInTransaction = false;
};

} // namespace Pellory
