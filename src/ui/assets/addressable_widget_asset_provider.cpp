/*
 * Forwards requests to `AssetManager` and keeps a handle for each one that is still running, until
 * an event of that handle removes it.
 */
#include "ui/assets/addressable_widget_asset_provider.h"

#include "ui/assets/asset_manager.h"

namespace Nuvo {

void AddressableWidgetAssetProvider::LoadAssetWithContext(const Object& context, const std::string& assetName,
                                                          const WantedType& type, AssetCallback<Object> callback) {
    AddOperation(AssetManager::LoadAssetWithContext(type, &context, assetName, std::move(callback)));
}

void AddressableWidgetAssetProvider::Instantiate(const std::string& assetName, bool releaseOnDestroy,
                                                 InstanceCallback<> callback, Handle<SceneNode> parent, Keep keep) {
    AddOperation(AssetManager::Instantiate(assetName, releaseOnDestroy, std::move(callback), std::move(parent), keep));
}

// This leaves `activeOperations` as it is: an entry goes only when its operation reports its end.
void AddressableWidgetAssetProvider::ReleaseAssetsWithContext(const Object& context) {
    AssetManager::ReleaseAssetsWithContext(&context);
}

void AddressableWidgetAssetProvider::AddOperation(Ref<AssetOperation> request) {
    // Only the events below remove an entry, so a request that is already done is not listed.
    if (request->IsDone())
        return;
    const Ref<IOperationHandle> operation = New<OperationHandle>(std::move(request));
    // The entry is added before the handlers, so neither can run before there is something to
    // remove.
    activeOperations.Add(operation);
    // The operation ends with one of these events. `OnUnavailable` means that it has failed.
    operation->OnCompleted().Add({this, &AddressableWidgetAssetProvider::RemoveOperation});
    operation->OnUnavailable().Add({this, &AddressableWidgetAssetProvider::RemoveOperation});
}

} // namespace Nuvo
