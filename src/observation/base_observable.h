#pragma once

#include "observation/simple_observable.h"
#include "observation/transactional.h"

namespace Nuvo {

/// Base of `ObservableObject` and the observable collections. It holds the observers without arguments, the transaction
/// and the version. An observer may change, or even destroy, the observable that is calling it.
class BaseObservable : public Object, public IObservable<>, public ITransactional {
public:
    BaseObservable(const BaseObservable&) = delete;
    BaseObservable& operator=(const BaseObservable&) = delete;

    void Observe(const ObserverCallback<>& callback) final;
    void RemoveObservation(const ObserverCallback<>& callback) final;
    bool HasObserver(const ObserverCallback<>& callback) const final;

    bool BeginTransaction() final;
    void CommitTransaction(bool fake = false) final;

    /// The version of the data. It rises by one for each change, or for each transaction with changes, before the
    /// observers are notified.
    uint32_t TransactionCount() const { return transactionCount; }

protected:
    BaseObservable();
    ~BaseObservable() override;

    bool IsInTransaction() const { return isInTransaction; }
    void IncrementTransactionCount() { ++transactionCount; }

    /// Subclasses call this after recording a change. It notifies the observers, unless a transaction is open: then the
    /// commit does so.
    void OnChanged();

    virtual bool HasChanges() const = 0;
    virtual void ForgetChanges() = 0;
    /// Notifies the observers. Implementations must reset the recorded changes first, so that changes made by the
    /// observers are recorded separately.
    virtual void AnnounceChanges() = 0;

    /// These two call the observers without arguments, even while a transaction is open. The first stops at an
    /// exception, the second logs it and continues.
    void CallObservers() const;
    void CallObserversSafe() const;

private:
    SimpleObservable<> observable;
    bool isInTransaction = false;
    uint32_t transactionCount = 0;
};

/// Whether `before` and `after` are equal, so that replacing one by the other is no change.
template <class T>
bool IsUnchanged(const T& before, const T& after) {
    return AreEqual(before, after);
}

/// Lists and dictionaries are compared by identity, as records are. An observer may hold the old one, so it must be
/// told of the replacement even if both have the same content.
bool IsUnchanged(const Value& before, const Value& after);
bool IsUnchanged(const ValueList& before, const ValueList& after);
bool IsUnchanged(const ValueDictionary& before, const ValueDictionary& after);

} // namespace Nuvo
