#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// Base of the observable list and set. It notifies observers after each change, or once for a whole transaction: first
/// the diff observers, then the observers without arguments. An exception from an observer is logged.
template <class T>
class AbstractObservableSimpleEnumerable : public BaseObservable {
public:
    using value_type = T;

    /// Receives the added and the removed items. Both vectors are valid only during the call.
    using DiffObserver = ObserverCallback<std::vector<T>, std::vector<T>>;

    void ObserveDiff(const DiffObserver& callback) { diffObservable.Observe(callback); }
    void RemoveDiffObservation(const DiffObserver& callback) { diffObservable.RemoveObservation(callback); }

    /// Calls the observers without arguments. Inside a transaction this has no effect, not even at the commit.
    void NotifyObservers() const {
        if (!IsInTransaction())
            CallObserversSafe();
    }

    void NotifyDiffObservers(const std::vector<T>& added, const std::vector<T>& removed) const {
        diffObservable.NotifyObserversSafe(added, removed);
    }

protected:
    /// Notifies both kinds of observers. Returns false if one of them has destroyed this collection.
    bool Announce(const std::vector<T>& added, const std::vector<T>& removed) {
        const Handle<Object> self = this;
        NotifyDiffObservers(added, removed);
        if (self)
            CallObserversSafe();
        return static_cast<bool>(self);
    }

private:
    SimpleObservable<std::vector<T>, std::vector<T>> diffObservable;
};

} // namespace Nuvo
