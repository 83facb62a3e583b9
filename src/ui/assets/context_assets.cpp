#include "ui/assets/context_assets.h"

namespace Nuvo {

void ContextAssets::LoadedAssetReference::RemoveContext(const Context& context) {
    contexts.Remove(context);
    callbacksByContext.Remove(context);
}

void ContextAssets::LoadedAssetReference::ExecuteAssetLoadedCallbacks() {
    const Ref<Object> asset = loadedObject;
    // Uses copies of `loadedObject`, the keys and the lists of callbacks, since a callback may release assets.
    for (const Context& context : callbacksByContext.Keys()) {
        for (const AssetCallback<Object>& callback : callbacksByContext.Get(context))
            RunAndLogErrors(context.Get(), [&] { callback(asset); });
    }
    callbacksByContext.Clear();
}

Ref<AssetOperation> ContextAssets::Load(const AssetKey& key, const Context& context, AssetCallback<Object> callback,
                                        const StartLoad& startLoad) {
    Ref<LoadedAssetReference> reference = assetReferences.Get(key);
    if (!reference) {
        reference = New<LoadedAssetReference>(key);
        assetReferences.Add(key, reference);
        reference->handle = startLoad([this, reference](Ref<Object> asset) { OnAssetLoaded(reference, asset); });
    }
    reference->contexts.Add(context);
    contextMap[context].Add(reference);
    if (reference->loadedObject)
        callback(reference->loadedObject);
    else
        reference->callbacksByContext[context].push_back(std::move(callback));
    return reference->handle;
}

void ContextAssets::OnAssetLoaded(const Ref<LoadedAssetReference>& reference, Ref<Object> asset) {
    reference->loadedObject = std::move(asset);
    // Drops the reference after a failed load, so that the next request for this asset starts a new load. The callbacks
    // of the failed load receive null. Also drops the reference if no object needs the asset any more. Then there are
    // no callbacks.
    if (!reference->loadedObject || reference->CanBeReleased())
        Drop(reference);
    reference->ExecuteAssetLoadedCallbacks();
}

void ContextAssets::Drop(const Ref<LoadedAssetReference>& reference) {
    if (assetReferences.Get(reference->key) == reference)
        assetReferences.Remove(reference->key);
    AssetManager::Release(std::exchange(reference->loadedObject, nullptr));
}

void ContextAssets::Release(const Context& context) {
    const auto references = contextMap.Take(context);
    if (!references)
        return;
    for (const Ref<LoadedAssetReference>& reference : *references) {
        reference->RemoveContext(context);
        // An asset that is still loading can only be dropped later, in `OnAssetLoaded`.
        if (reference->loadedObject && reference->CanBeReleased())
            Drop(reference);
    }
}

void ContextAssets::ReleaseAll() {
    for (const Context& context : contextMap.Keys())
        Release(context);
    assetReferences.Clear();
}

} // namespace Nuvo
