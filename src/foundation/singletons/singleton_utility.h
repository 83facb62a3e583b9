#pragma once

#include "runtime/ref.h"

namespace Nuvo {

/// Something that a restart clears.
class IClearableSingleton {
public:
    virtual ~IClearableSingleton() = default;

    /// Runs while every other singleton is still there: the place to stop observing them.
    /// One restart may run it twice.
    virtual void PreSingletonInstanceClear() {}

    /// Drops the type's instance.
    virtual void ClearSingletonInstance() = 0;
};

/// The registry that owns the singletons and clears them on a restart. Main thread only.
class SingletonUtility {
public:
    static void RegisterSingleton(const Ref<IClearableSingleton>& singleton);
    static void UnregisterSingleton(const Ref<IClearableSingleton>& singleton);

    /// Runs `reset` at the end of every full clear from now on. See `ResetOnRestart`.
    static void RegisterReset(void (*reset)());

    static void PreSingletonInstancesClearOnly();

    /// Every pre-clear hook, then every clear, then the resets. A hook that throws ends it, and
    /// the registry keeps its entries.
    static void ClearSingletonInstances();
};

/// Stands next to a static that holds player state, so that a restart forgets it:
///
///     Dictionary<int, Ref<Hero>> cache;
///     const ResetOnRestart resetCache([] { cache.Clear(); });
struct ResetOnRestart {
    explicit ResetOnRestart(void (*reset)()) { SingletonUtility::RegisterReset(reset); }
};

/// What `Instance()` throws, a `NullReferenceError`, when the type has none.
[[noreturn]] void ThrowNoInstance(const std::type_info& type);

template <class T>
T& RequireInstance(T* instance) {
    if (!instance)
        ThrowNoInstance(typeid(T));
    return *instance;
}

} // namespace Nuvo
