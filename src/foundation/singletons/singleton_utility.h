#pragma once

#include "runtime/ref.h"

namespace Nuvo {

/// A singleton that is cleared at a restart.
class IClearableSingleton {
public:
    virtual ~IClearableSingleton() = default;

    /// Runs before any singleton is cleared. Overrides should stop observing other singletons here. It may run twice
    /// during one restart.
    virtual void PreSingletonInstanceClear() {}

    /// Clears the instance of this type.
    virtual void ClearSingletonInstance() = 0;
};

/// The registry of the singletons that are cleared at a restart. It owns them. Only the main thread may use it.
class SingletonUtility {
public:
    static void RegisterSingleton(const Ref<IClearableSingleton>& singleton);
    static void UnregisterSingleton(const Ref<IClearableSingleton>& singleton);

    /// Registers a function that runs at the end of every `ClearSingletonInstances`. `ResetOnRestart` uses this for
    /// static variables.
    static void RegisterReset(void (*reset)());

    static void PreSingletonInstancesClearOnly();

    /// Calls `PreSingletonInstanceClear` of all singletons, then `ClearSingletonInstance` of all singletons, and then
    /// the functions from `RegisterReset`. If a singleton throws an error, this function stops, and all singletons stay
    /// registered.
    static void ClearSingletonInstances();
};

/// Resets a static variable at a restart. Every static variable with data about the player needs this next to it:
///
///     Dictionary<int, Ref<Hero>> cache;
///     const ResetOnRestart resetCache([] { cache.Clear(); });
struct ResetOnRestart {
    explicit ResetOnRestart(void (*reset)()) { SingletonUtility::RegisterReset(reset); }
};

/// Throws the `NullReferenceError` that `Instance()` throws if there is no instance.
[[noreturn]] void ThrowNoInstance(const std::type_info& type);

template <class T>
T& RequireInstance(T* instance) {
    if (!instance)
        ThrowNoInstance(typeid(T));
    return *instance;
}

} // namespace Nuvo
