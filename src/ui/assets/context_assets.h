#pragma once

#include "runtime/hash_set.h"
#include "ui/assets/asset_manager.h"

#include <typeindex>

namespace Nuvo {

/// The assets that `AssetManager` has loaded for contexts: each once, and kept while any holds it.
class ContextAssets {
public:
    using Context = AssetManager::Context;
    /// The wanted type, and the address before mapping.
    using AssetKey = std::pair<std::type_index, std::string>;
    using StartLoad = std::function<Ref<AssetOperation>(AssetCallback<Object>)>;

    /// Calls `startLoad` unless the asset is loaded or on its way.
    Ref<AssetOperation> Load(const AssetKey& key, const Context& context, AssetCallback<Object> callback,
                             const StartLoad& startLoad);
    void Release(const Context& context);
    void ReleaseAll();

private:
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

    Dictionary<AssetKey, Ref<LoadedAssetReference>> loadedAssets;
    Dictionary<Context, HashSet<Ref<LoadedAssetReference>>> contextMap;
};

} // namespace Nuvo
