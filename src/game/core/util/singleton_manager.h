#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Base of a singleton component that keeps controllers by their keys. Controllers can be registered before the
/// component exists, and are handed over to it later.
template <class T, class TKey, class TController>
class SingletonManager : public SingletonBehaviour<T> {
public:
    /// Registers a controller, in place of an earlier one with the same key.
    static void RegisterController(const TKey& key, Ref<TController> controller) {
        CurrentControllers().Set(key, std::move(controller));
    }

    /// Returns null if there is no controller with this key.
    static Ref<TController> GetController(const TKey& key) { return CurrentControllers().Get(key); }

protected:
    /// An override must call this function.
    void OnCreate() override {
        this->SetInstance(static_cast<T*>(this));
        for (const auto& [key, controller] : std::exchange(PendingControllers(), {}))
            controllers.Set(key, controller);
    }

    void DropReferences() override {
        controllers.Clear();
        SingletonBehaviour<T>::DropReferences();
    }

private:
    using Controllers = Dictionary<TKey, Ref<TController>>;

    static Controllers& CurrentControllers() {
        SingletonManager* manager = SingletonBehaviour<T>::TryInstance();
        return manager && manager->IsCreated() ? manager->controllers : PendingControllers();
    }

    static Controllers& PendingControllers() {
        static Controllers pending;
        static const ResetOnRestart reset([] { pending.Clear(); });
        return pending;
    }

    Controllers controllers;
};

} // namespace Pellory
