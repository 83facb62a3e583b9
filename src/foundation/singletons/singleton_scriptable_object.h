#pragma once

#include "engine/assets/asset.h"
#include "engine/assets/assets.h"
#include "foundation/logging/logging.h"
#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// Where to look for the instance of a singleton asset: in the data files, or only among the assets in the cache.
enum class AssetSearch { Shipped, AlreadyLoaded };

/// The base of a settings asset of which the game uses only one instance: the first `T` in the data files. It is loaded
/// when it is first needed. After a restart, it is looked up again.
template <class T, AssetSearch search = AssetSearch::Shipped>
class SingletonScriptableObject : public Asset, public IClearableSingleton {
public:
    /// Throws `NullReferenceError` if there is no instance.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// Returns the instance, or null if there is none. Callers shouldn't store the pointer.
    static T* TryInstance() {
        if (!instance) {
            instance = Find();
            SingletonUtility::RegisterSingleton(instance);
        }
        return instance.Get();
    }

    /// Replaces the instance until the next restart.
    static void SetInstance(const Ref<T>& replacement) {
        SingletonUtility::UnregisterSingleton(instance);
        instance = replacement;
        SingletonUtility::RegisterSingleton(instance);
    }

    void ClearSingletonInstance() override { ClearInstanceInternal(); }

protected:
    static void ClearInstanceInternal() { instance = nullptr; }

private:
    static Ref<T> Find() {
        const std::vector<Ref<T>> found =
            search == AssetSearch::Shipped ? Assets::AllSettings<T>() : Assets::AllLoaded<T>();
        if (!found.empty())
            return found.front();
        if (search == AssetSearch::Shipped)
            Logging::LogError(
                "Could not find singleton scriptable object of type {0} in resources folders. Please create one!",
                TypeName(typeid(T)));
        return nullptr;
    }

    static inline Handle<T> instance;
};

/// A singleton asset that isn't loaded automatically. Its instance is the first `T` that other code has loaded. If
/// there is none, no error is logged.
template <class T>
using LegacySingletonScriptableObject = SingletonScriptableObject<T, AssetSearch::AlreadyLoaded>;

} // namespace Nuvo
