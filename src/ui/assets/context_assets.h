#pragma once

#include "runtime/hash_set.h"
#include "ui/assets/asset_manager.h"

#include <typeindex>

namespace Nuvo {

/// The assets that `AssetManager::LoadAssetWithContext` has loaded. Each asset is loaded for one or more objects, its
/// contexts, and is released when none of them needs it any more.
class ContextAssets {
public:
    using Context = AssetManager::Context;
    /// The type that was asked for, and the address before `AddressableMapper` replaces it.
    using AssetKey = std::pair<std::type_index, std::string>;
    using StartLoad = std::function<Ref<AssetOperation>(AssetCallback<Object>)>;

    /// Passes the asset to `callback` as soon as it is loaded. Calls `startLoad` only if this asset isn't loaded yet
    /// and no load of it is running.
    Ref<AssetOperation> Load(const AssetKey& key, const Context& context, AssetCallback<Object> callback,
                             const StartLoad& startLoad);
    void Release(const Context& context);
    void ReleaseAll();

private:
    /// An asset that was requested, and the objects that need it.
    struct LoadedAssetReference : Object {
        explicit LoadedAssetReference(AssetKey key) : key(std::move(key)) {}

        bool CanBeReleased() const { return contexts.IsEmpty(); }
        void RemoveContext(const Context& context);
        void ExecuteAssetLoadedCallbacks();

        AssetKey key;
        Ref<Object> loadedObject;
        Ref<AssetOperation> handle;
        HashSet<Context> contexts;
        Dictionary<Context, std::vector<AssetCallback<Object>>> callbacksByContext;
    };

    void OnAssetLoaded(const Ref<LoadedAssetReference>& reference, Ref<Object> asset);
    void Drop(const Ref<LoadedAssetReference>& reference);

    Dictionary<AssetKey, Ref<LoadedAssetReference>> assetReferences;
    Dictionary<Context, HashSet<Ref<LoadedAssetReference>>> contextMap;
};

} // namespace Nuvo
