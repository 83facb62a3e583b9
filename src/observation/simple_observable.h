#pragma once

#include "observation/observable.h"
#include "runtime/callback_list.h"
#include "runtime/format.h"

namespace Nuvo {

/// Logs an observer of a safe notification that threw or was not set.
void LogObserverFailure(const std::exception& error, bool wasSet, std::initializer_list<Value> arguments);

/// A set of observers that take up to two arguments. Notifications may nest; each calls the
/// observers as they were when it began, and allocates nothing.
template <class... Args>
class SimpleObservable : public Object, public IObservable<Args...> {
    static_assert(sizeof...(Args) <= 2);

public:
    using Observer = ObserverCallback<Args...>;

    void Observe(const Observer& callback) override { callbacks.Add(callback); }
    void RemoveObservation(const Observer& callback) override { callbacks.Remove(callback); }
    bool HasObserver(const Observer& callback) const override { return callbacks.Contains(callback); }

    void ClearObservation() { callbacks.Clear(); }
    int Count() const { return callbacks.Count(); }

    /// An observer that throws ends the pass, and its error reaches the caller.
    void NotifyObservers(Observed<Args>... arguments) const { callbacks.Invoke(arguments...); }

    /// An observer that throws is logged, and the others still run.
    void NotifyObserversSafe(Observed<Args>... arguments) const {
        const auto log = [&](const std::exception& error, bool wasSet) {
            LogObserverFailure(error, wasSet, {ToFormatArgument(arguments)...});
        };
        callbacks.InvokeSafe(log, arguments...);
    }

private:
    CallbackList<void(Observed<Args>...)> callbacks;
};

} // namespace Nuvo
