/*
 * Decides when observers learn of a change: at once, or at the commit if a transaction is open. A
 * subclass records its change and calls `OnChanged`, which raises the version number and has the
 * subclass announce what it recorded. A commit takes the same path, so many changes lead to one
 * announcement.
 */
#include "observation/base_observable.h"

namespace Nuvo {

BaseObservable::BaseObservable() = default;
BaseObservable::~BaseObservable() = default;

void BaseObservable::Observe(const ObserverCallback<>& callback) {
    observable.Observe(callback);
}

void BaseObservable::RemoveObservation(const ObserverCallback<>& callback) {
    observable.RemoveObservation(callback);
}

bool BaseObservable::HasObserver(const ObserverCallback<>& callback) const {
    return observable.HasObserver(callback);
}

// Transactions aren't counted: a second call returns false, and the first commit ends the
// transaction for everyone.
bool BaseObservable::BeginTransaction() {
    const bool wasInTransaction = std::exchange(isInTransaction, true);
    return !wasInTransaction;
}

void BaseObservable::CommitTransaction(bool fake) {
    // The flag must be cleared before `OnChanged`, which would otherwise return without notifying.
    const bool wasInTransaction = std::exchange(isInTransaction, false);
    if (!wasInTransaction || !HasChanges())
        return;
    // After a fake commit, the data stays changed, but the observers are never notified of it.
    if (fake)
        ForgetChanges();
    else
        OnChanged();
}

void BaseObservable::OnChanged() {
    // Notifying the observers is left to the commit.
    if (isInTransaction)
        return;
    IncrementTransactionCount();
    // This stays last, because an observer may destroy this object.
    AnnounceChanges();
}

void BaseObservable::CallObservers() const {
    observable.NotifyObservers();
}

void BaseObservable::CallObserversSafe() const {
    observable.NotifyObserversSafe();
}

bool IsUnchanged(const Value& before, const Value& after) {
    if (before.IsList() && after.IsList())
        return IsUnchanged(before.AsList(), after.AsList());
    if (before.IsDictionary() && after.IsDictionary())
        return IsUnchanged(before.AsDictionary(), after.AsDictionary());
    // Pairs of different kinds, such as a list and a number, also end up here.
    return before == after;
}

bool IsUnchanged(const ListRef& before, const ListRef& after) {
    return before.IsSameAs(after);
}

bool IsUnchanged(const DictionaryRef& before, const DictionaryRef& after) {
    return before.IsSameAs(after);
}

} // namespace Nuvo
