#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Base of a scene singleton that keeps controllers by key. Stores are made before its scene is
/// loaded, so what is registered while there is no manager waits for the next one.
template <class T, class TKey, class TController>
class SingletonManager : public SingletonBehaviour<T> {
public:
    /// Replaces an earlier one under that key.
    static void RegisterController(const TKey& key, Ref<TController> controller) {
        CurrentControllers().Set(key, std::move(controller));
    }

    /// Null when there is none.
    static Ref<TController> GetController(const TKey& key) { return CurrentControllers().Get(key); }

protected:
    /// An override calls this one.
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
