#pragma once

#include "runtime/callback.h"

namespace Nuvo {

/// Observers receive scalars, such as numbers and enumerations, by value. They receive everything else by reference.
template <class T>
using Observed = std::conditional_t<std::is_scalar_v<T>, T, const T&>;

/// An observer, such as `{this, &Hud::Refresh}`. It is no longer called once its owner, here `this`, is destroyed. To
/// remove it earlier, pass an equal callback to `RemoveObservation`. A callback made from a lambda is equal only to its
/// copies.
template <class... Args>
using ObserverCallback = Callback<void(Observed<Args>...)>;

/// Something that observers can watch. Adding an observer a second time has no effect.
template <class... Args>
class IObservable {
public:
    virtual ~IObservable() = default;

    virtual void Observe(const ObserverCallback<Args...>& callback) = 0;
    virtual void RemoveObservation(const ObserverCallback<Args...>& callback) = 0;
    virtual bool HasObserver(const ObserverCallback<Args...>& callback) const = 0;
};

} // namespace Nuvo
