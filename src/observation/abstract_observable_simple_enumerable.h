#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// Base of `ObservableList` and `ObservableHashSet`. It first notifies the diff observers, which receive the changed
/// items, and then the observers that take no arguments.
template <class T>
class AbstractObservableSimpleEnumerable : public BaseObservable {
public:
    using value_type = T;

    /// Receives the added and the removed items. Both vectors are valid only during the call.
    using DiffObserver = ObserverCallback<std::vector<T>, std::vector<T>>;

    void ObserveDiff(const DiffObserver& callback) { diffObservable.Observe(callback); }
    void RemoveDiffObservation(const DiffObserver& callback) { diffObservable.RemoveObservation(callback); }

    /// Calls the observers that take no arguments. Does nothing while a transaction is open.
    void NotifyObservers() const {
        if (!IsInTransaction())
            CallObserversSafe();
    }

    void NotifyDiffObservers(const std::vector<T>& added, const std::vector<T>& removed) const {
        diffObservable.NotifyObserversSafe(added, removed);
    }

protected:
    /// Notifies the diff observers, then the observers that take no arguments. Returns false if an observer has
    /// destroyed this collection.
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
