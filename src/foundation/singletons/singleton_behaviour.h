#pragma once

#include "engine/scene/component.h"
#include "engine/scene/scene_manager.h"
#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// The base of a component with a single instance, which isn't cleared at a restart. The subclass can set the instance.
/// Otherwise, it is the first active `T` in the loaded scenes. It is never created automatically.
template <class T, class Base = Component>
class UnregisteredSingletonBehaviour : public Base {
public:
    /// Throws `NullReferenceError` if there is no instance.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// Returns the instance, or null if there is none. Callers shouldn't store the pointer.
    static T* TryInstance() {
        if (!instance)
            instance = SceneManager::FindComponent<T>();
        return instance.Get();
    }

protected:
    static void SetInstance(T* value) { instance = value; }
    /// Whether the instance was set or found before. Unlike `TryInstance`, this doesn't search the scenes.
    static bool HasInstance() { return static_cast<bool>(instance); }

    /// Overrides must call this function.
    void OnDestroy() override {
        if (instance == this)
            instance = nullptr;
        Base::OnDestroy();
    }

private:
    static inline Handle<T> instance;
};

/// The base of a component with a single instance: `class ViewManager : public SingletonBehaviour<ViewManager>`. It
/// finds the instance like `UnregisteredSingletonBehaviour`, but a restart destroys the instance and its node.
template <class T, class Base = Component>
class SingletonBehaviour : public Base, public IClearableSingleton {
public:
    /// Throws `NullReferenceError` if there is no instance.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// Returns the instance, or null if there is none. Callers shouldn't store the pointer.
    static T* TryInstance() {
        if (!instance)
            SetInstance(SceneManager::FindComponent<T>().Get());
        return instance.Get();
    }

    void ClearSingletonInstance() override { ClearInstanceInternal(); }

protected:
    /// Sets and registers the instance. If `value` is null, unregisters the current instance.
    static void SetInstance(T* value) {
        if (value)
            SingletonUtility::RegisterSingleton(value);
        else if (instance)
            SingletonUtility::UnregisterSingleton(instance);
        instance = value;
    }

    /// Whether the instance was set or found before. Unlike `TryInstance`, this doesn't search the scenes.
    static bool HasInstance() { return static_cast<bool>(instance); }

    /// Destroys the node of the instance at the end of the frame.
    static void ClearInstanceInternal() {
        if (const Handle<Component> cleared = std::exchange(instance, nullptr))
            cleared->Node().Destroy();
    }

    /// Overrides must call this function.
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
