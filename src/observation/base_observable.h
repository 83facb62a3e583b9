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

    /// The version number of the data. It rises by one before observers are notified of a change, or of all changes of
    /// a transaction.
    uint32_t TransactionCount() const { return transactionCount; }

protected:
    BaseObservable();
    ~BaseObservable() override;

    bool IsInTransaction() const { return isInTransaction; }
    void IncrementTransactionCount() { ++transactionCount; }

    /// Notifies the observers of a change that the subclass has recorded. While a transaction is open, this is left to
    /// the commit.
    void OnChanged();

    virtual bool HasChanges() const = 0;
    virtual void ForgetChanges() = 0;
    /// Notifies the observers. Implementations must reset the recorded changes first, so that changes made by the
    /// observers are recorded separately.
    virtual void AnnounceChanges() = 0;

    /// This and the next function call the observers that take no arguments, even while a transaction is open. If an
    /// observer throws, `CallObservers` skips the remaining observers, and its caller gets the exception.
    /// `CallObserversSafe` logs the exception and continues.
    void CallObservers() const;
    void CallObserversSafe() const;

private:
    SimpleObservable<> observable;
    bool isInTransaction = false;
    uint32_t transactionCount = 0;
};

/// Whether `before` and `after` are equal. Observables use this to decide whether a new value is a change.
template <class T>
bool IsUnchanged(const T& before, const T& after) {
    return AreEqual(before, after);
}

/// A list or dictionary only counts as unchanged if `before` and `after` are the same object. Equal content isn't
/// enough: an observer may have kept the old object, and must then be notified of the new one.
bool IsUnchanged(const Value& before, const Value& after);
bool IsUnchanged(const ListRef& before, const ListRef& after);
bool IsUnchanged(const DictionaryRef& before, const DictionaryRef& after);

} // namespace Nuvo
