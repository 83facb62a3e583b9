#pragma once

#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// Base of a plain singleton: `class BankStore : public Singleton<BankStore>`.
///
/// Constructing one makes it the instance in place of the one before, and the registry owns it
/// from then on, so `New<BankStore>()` is all it takes. `Base` is any other `Object` to derive from.
template <class T, class Base = Object>
class Singleton : public Base, public IClearableSingleton {
public:
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    /// Throws `NullReferenceError` when there is none.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// The instance or null. Not to be stored.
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
