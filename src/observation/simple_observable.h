#pragma once

#include "observation/observable.h"
#include "runtime/callback_list.h"
#include "runtime/format.h"

namespace Nuvo {

/// Logs that an observer threw an exception. If `isCallbackSet` is false, logs instead that the observer was an empty
/// callback.
void LogObserverFailure(const std::exception& error, bool isCallbackSet, std::initializer_list<Value> arguments);

/// A set of observers that take up to two arguments. During a notification, an observer may add or remove observers, or
/// start another notification. Each notification calls the observers that were there when it began.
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

    /// If an observer throws, the remaining observers aren't called, and the exception reaches the caller.
    void NotifyObservers(Observed<Args>... arguments) const { callbacks.Invoke(arguments...); }

    /// If an observer throws, the exception is logged, and the remaining observers are still called.
    void NotifyObserversSafe(Observed<Args>... arguments) const {
        const auto log = [&](const std::exception& error, bool isCallbackSet) {
            LogObserverFailure(error, isCallbackSet, {ToFormatArgument(arguments)...});
        };
        callbacks.InvokeSafe(log, arguments...);
    }

private:
    CallbackList<void(Observed<Args>...)> callbacks;
};

} // namespace Nuvo
