#pragma once

#include "engine/scene/component.h"
#include "engine/scene/scene_manager.h"
#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// Base of a component with one instance, which a restart leaves alone. Unless the subclass sets
/// the instance, it is the first active `T` in the loaded scenes; none is ever created.
template <class T, class Base = Component>
class UnregisteredSingletonBehaviour : public Base {
public:
    /// Throws `NullReferenceError` when there is none.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// The instance or null. Not to be stored.
    static T* TryInstance() {
        if (!instance)
            instance = SceneManager::FindComponent<T>();
        return instance.Get();
    }

protected:
    static void SetInstance(T* value) { instance = value; }
    /// Unlike `TryInstance` it does not search.
    static bool HasInstance() { return static_cast<bool>(instance); }

    /// An override calls this one.
    void OnDestroy() override {
        if (instance == this)
            instance = nullptr;
        Base::OnDestroy();
    }

private:
    static inline Handle<T> instance;
};

/// The same, except that a restart destroys the instance together with its node:
/// `class ViewManager : public SingletonBehaviour<ViewManager>`.
template <class T, class Base = Component>
class SingletonBehaviour : public Base, public IClearableSingleton {
public:
    /// Throws `NullReferenceError` when there is none.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// The instance or null. Not to be stored.
    static T* TryInstance() {
        if (!instance)
            SetInstance(SceneManager::FindComponent<T>().Get());
        return instance.Get();
    }

    void ClearSingletonInstance() override { ClearInstanceInternal(); }

protected:
    /// Registers `value`; null unregisters the present instance.
    static void SetInstance(T* value) {
        if (value)
            SingletonUtility::RegisterSingleton(value);
        else if (instance)
            SingletonUtility::UnregisterSingleton(instance);
        instance = value;
    }

    /// Unlike `TryInstance` it does not search.
    static bool HasInstance() { return static_cast<bool>(instance); }

    /// Destroys the instance's node at the end of the frame.
    static void ClearInstanceInternal() {
        if (const Handle<Component> cleared = std::exchange(instance, nullptr))
            cleared->Node().Destroy();
    }

    /// An override calls this one.
    void OnDestroy() override {
        if (instance == this)
            instance = nullptr;
        SingletonUtility::UnregisterSingleton(this);
        Base::OnDestroy();
    }

private:
    static inline Handle<T> instance;
};

} // namespace Nuvo
