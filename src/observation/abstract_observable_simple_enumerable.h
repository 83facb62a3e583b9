#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// Base of the observable list and set. Each change, or each batch, goes to the diff observers and
/// then to those without arguments. An observer that throws is logged.
template <class T>
class AbstractObservableSimpleEnumerable : public BaseObservable {
public:
    using value_type = T;

    /// Gets the items added and the items removed. Both last only for the call.
    using DiffObserver = ObserverCallback<std::vector<T>, std::vector<T>>;

    void ObserveDiff(const DiffObserver& callback) { diffObservable.Observe(callback); }
    void RemoveDiffObservation(const DiffObserver& callback) { diffObservable.RemoveObservation(callback); }

    /// Inside a transaction it does nothing, then or at the commit.
    void NotifyObservers() const {
        if (!IsInTransaction())
            CallObserversSafe();
    }

    void NotifyDiffObservers(const std::vector<T>& added, const std::vector<T>& removed) const {
        diffObservable.NotifyObserversSafe(added, removed);
    }

protected:
    /// Returns whether the collection has survived its observers.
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
