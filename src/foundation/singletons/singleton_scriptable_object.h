#pragma once

#include "engine/assets/asset.h"
#include "engine/assets/assets.h"
#include "foundation/logging/logging.h"
#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// Where a singleton asset is looked for.
enum class AssetSearch { Shipped, AlreadyLoaded };

/// Base of a settings asset with one instance: the first `T` in the data, found on first use.
/// A restart only forgets it.
template <class T, AssetSearch search = AssetSearch::Shipped>
class SingletonScriptableObject : public Asset, public IClearableSingleton {
public:
    /// Throws `NullReferenceError` when there is none.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// The instance or null. Not to be stored.
    static T* TryInstance() {
        if (!instance) {
            instance = Find();
            SingletonUtility::RegisterSingleton(instance);
        }
        return instance.Get();
    }

    /// Takes the place of the one that was found, or would have been.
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

/// Takes the first `T` that something else has loaded, and says nothing when there is none.
template <class T>
using LegacySingletonScriptableObject = SingletonScriptableObject<T, AssetSearch::AlreadyLoaded>;

} // namespace Nuvo
