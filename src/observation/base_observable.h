#pragma once

#include "observation/simple_observable.h"
#include "observation/transactional.h"

namespace Nuvo {

/// Base of `ObservableObject` and the observable collections. It has the transaction, the version number, and the
/// observers that take no arguments. An observer may change, or even destroy, the observable that is notifying it.
class BaseObservable : public Object, public IObservable<>, public ITransactional {
public:
    BaseObservable(const BaseObservable&) = delete;
    BaseObservable& operator=(const BaseObservable&) = delete;

    void Observe(const ObserverCallback<>& callback) final;
    void RemoveObservation(const ObserverCallback<>& callback) final;
    bool HasObserver(const ObserverCallback<>& callback) const final;

    bool BeginTransaction() final;
    void CommitTransaction(bool fake = false) final;

    /// The version number of the data. Each change raises it by one, but the changes of one transaction raise it only
    /// once. This happens before the observers are notified.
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

    /// Both functions call the observers that take no arguments, even while a transaction is open. If an observer
    /// throws, `CallObservers` stops and throws too. `CallObserversSafe` logs the exception and continues.
    void CallObservers() const;
    void CallObserversSafe() const;

private:
    SimpleObservable<> observable;
    bool isInTransaction = false;
    uint32_t transactionCount = 0;
};

/// Whether `before` and `after` are equal. If they are, observers aren't notified when one replaces the other.
template <class T>
bool IsUnchanged(const T& before, const T& after) {
    return AreEqual(before, after);
}

/// Lists and dictionaries only count as unchanged if both are the same object. An observer may have kept the old
/// object, so it must be notified even if the new one has the same content.
bool IsUnchanged(const Value& before, const Value& after);
bool IsUnchanged(const ValueList& before, const ValueList& after);
bool IsUnchanged(const ValueDictionary& before, const ValueDictionary& after);

} // namespace Nuvo
