#pragma once

#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// The base of a singleton that isn't a component: `class BankStore : public Singleton<BankStore>`.
///
/// `New<BankStore>()` is enough to create it. The new object replaces the previous instance, and the registry owns it
/// from then on. `Base` can be another class to derive from. It must itself derive from `Object`.
template <class T, class Base = Object>
class Singleton : public Base, public IClearableSingleton {
public:
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    /// Throws `NullReferenceError` if there is no instance.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// Returns the instance, or null if there is none. Callers shouldn't store the pointer.
    static T* TryInstance() { return static_cast<T*>(instance.Get()); }

    void ClearSingletonInstance() override { ClearInstanceInternal(); }

protected:
    template <class... Args>
    explicit Singleton(Args&&... baseArguments) : Base(std::forward<Args>(baseArguments)...) {
        SingletonUtility::UnregisterSingleton(instance);
        instance = this;
        SingletonUtility::RegisterSingleton(instance);
    }

    static void ClearInstanceInternal() { instance = nullptr; }

private:
    static inline Handle<Singleton> instance;
};

} // namespace Nuvo
