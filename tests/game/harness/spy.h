#pragma once

#include "observation/observable.h"

namespace Pellory {

/// Counts notifications for as long as it lives.
class Spy : public Object {
public:
    Spy() = default;
    explicit Spy(IObservable<>& observable) { observable.Observe(Observer()); }

    /// For anything else: `PrerequisiteService::ObservePrerequisiteGroup("heroes", spy.Observer())`.
    template <class... Args>
    Callback<void(Args...)> Observer() {
        return {this, &Spy::Count<Args...>};
    }

    /// How many since the last call.
    int TakeCount() { return std::exchange(count, 0); }

private:
    template <class... Args>
    void Count(Args...) {
        ++count;
    }

    int count = 0;
};

} // namespace Pellory
