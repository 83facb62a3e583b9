#pragma once

#include "observation/observable.h"

namespace Pellory {

/// Counts how often an observable notifies its observers.
class Spy : public Object {
public:
    Spy() = default;
    explicit Spy(IObservable<>& observable) { observable.Observe(Observer()); }

    /// Returns an observer that counts its calls. It is for notifications that don't come from an `IObservable<>`:
    /// `PrerequisiteService::ObservePrerequisiteGroup("heroes", spy.Observer())`.
    template <class... Args>
    Callback<void(Args...)> Observer() {
        return {this, &Spy::Count<Args...>};
    }

    /// Returns the number of notifications since `TakeCount` last ran.
    int TakeCount() { return std::exchange(count, 0); }

private:
    template <class... Args>
    void Count(Args...) {
        ++count;
    }

    int count = 0;
};

} // namespace Pellory
