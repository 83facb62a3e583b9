#pragma once

#include "observation/simple_observable.h"
#include "observation/transactional.h"

namespace Nuvo {

/// What the observable value and collections share: observers without arguments, the transaction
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

    /// The version: it rises by one before the observers hear of a change or a batch.
    uint32_t TransactionCount() const { return transactionCount; }

protected:
    BaseObservable();
    ~BaseObservable() override;

    bool IsInTransaction() const { return isInTransaction; }
    void IncrementTransactionCount() { ++transactionCount; }

    /// To be called once a change is recorded: announces it, unless that is left to a commit.
    void OnChanged();

    virtual bool HasChanges() const = 0;
    virtual void ForgetChanges() = 0;
    /// Tells the observers. It takes the record first, so that their own changes start a new one.
    virtual void AnnounceChanges() = 0;

    /// These call the observers without arguments, whether or not a transaction is open.
    void CallObservers() const;
    void CallObserversSafe() const;

private:
    SimpleObservable<> observable;
    bool isInTransaction = false;
    uint32_t transactionCount = 0;
};

/// Whether replacing `before` by `after` is no change, by the type's own equality.
template <class T>
bool IsUnchanged(const T& before, const T& after) {
    return AreEqual(before, after);
}

/// Shared lists and dictionaries go by identity, as records do: whoever holds the old one must
/// hear of the new one, even while the two read the same.
bool IsUnchanged(const Value& before, const Value& after);
bool IsUnchanged(const ValueList& before, const ValueList& after);
bool IsUnchanged(const ValueDictionary& before, const ValueDictionary& after);

} // namespace Nuvo
