#pragma once

#include "engine/scene/component.h"
#include "ui/assets/size_operation_handle.h"

namespace Nuvo {

/// A callback that receives the loaded asset, or null if loading has failed.
template <class T>
using AssetCallback = Completion<void(Ref<T>)>;

/// A callback that receives the new node, or a component of its root. It receives null if the node wasn't created, or
/// if it has no such component.
template <class T = SceneNode>
using InstanceCallback = Completion<void(Handle<T>)>;

/// Pass this instead of a text to load exactly the asset with this address. If the address is passed as a text, an
/// `AddressableMapping` may replace it.
struct AssetReference {
    std::string address;
};

/// Loads assets by address. It adds three things to the engine's `Addressables`: an `AddressableMapping` can redirect
/// an address to another one, an asset can have variants for different screen widths, and several objects can share a
/// loaded asset. When the game restarts, the `AddressableMapping`s are removed, but the loaded assets stay.
///
///     AssetManager::LoadAssetWithContext<Sprite>(this, address, {this, &Portrait::Show});
///     AssetManager::ReleaseAssetsWithContext(this);
class AssetManager {
public:
    /// An object for which assets are loaded. `ReleaseAssetsWithContext` releases them.
    using Context = Handle<const Object>;

    static constexpr const char* assetVariantConfigFileName = "AssetVariantConfig";
    static constexpr const char* defaultAssetVariantName = "xxhdpi";

    /// Chooses the variant of assets for the width of this screen. Without this call, the default variant is used.
    static void Initialize();
    static std::string AssetVariantName();
    static Routine UpdateCatalogs();
    /// Loads all `AddressableMapping`s that have this label. They redirect some addresses of assets to others. If
    /// several of these mappings contain the same address, the last one by name is used.
    static Ref<Task> LoadAddressableMappings(std::string label);

    // Loading assets. Each successful load raises the asset's `Addressables::HoldCount` by one, and `Release` lowers it
    // again.

    template <class T>
    static Ref<AssetOperation> LoadAsset(const std::string& assetName, AssetCallback<T> callback = {},
                                         bool hasVariant = false) {
        return LoadAsset(WantedType::Of<T>(), assetName, Narrow(std::move(callback)), hasVariant);
    }
    static Ref<AssetOperation> LoadAsset(const WantedType& type, const std::string& assetName,
                                         AssetCallback<Object> callback, bool hasVariant = false);

    template <class T>
    static Ref<AssetOperation> LoadAsset(const AssetReference& assetReference, AssetCallback<T> callback = {}) {
        return Deliver(Addressables::Load<T>(assetReference.address), Narrow(std::move(callback)));
    }

    /// Loads all assets with this address or label. If `variantName` isn't empty, it loads only those that also have
    /// the label `variantName`. The operation's result is a list of the assets.
    template <class T>
    static Ref<AssetOperation> LoadAssets(const std::string& assetName, const std::string& variantName = {}) {
        return LoadAssets(WantedType::Of<T>(), assetName, variantName);
    }

    /// Loads a template for nodes, and passes the component of type `T` on its root node to the callback.
    template <class T>
    static Ref<AssetOperation> LoadPrefab(const std::string& assetName, AssetCallback<T> callback,
                                          bool hasVariant = false) {
        const auto pick = [callback](Ref<SceneNode> node) { callback(node ? node->GetComponent<T>() : nullptr); };
        return LoadAsset<SceneNode>(assetName, pick, hasVariant);
    }

    /// Lowers the asset's `Addressables::HoldCount` by one. Null is ignored.
    static void Release(const Ref<Object>& asset);

    /// Loads an asset for the object `context`. If several objects need the same asset, it is loaded only once. If it
    /// is already loaded for any object, the callback runs before this function returns.
    template <class T>
    static Ref<AssetOperation> LoadAssetWithContext(const Context& context, const std::string& assetName,
                                                    AssetCallback<T> callback = {}, bool hasVariant = false) {
        return LoadAssetWithContext(WantedType::Of<T>(), context, assetName, Narrow(std::move(callback)), hasVariant);
    }
    static Ref<AssetOperation> LoadAssetWithContext(const WantedType& wanted, const Context& context,
                                                    const std::string& assetName, AssetCallback<Object> callback,
                                                    bool hasVariant = false);

    /// Releases all assets that were loaded for the object `context`. An asset that other objects need stays loaded.
    /// Callbacks of this object that are still waiting for an asset won't run.
    static void ReleaseAssetsWithContext(const Context& context);
    static void ReleaseAllContextLoadedAssets();

    // Creating instances. With `releaseOnDestroy`, an instance can be destroyed like any other node, and its owner
    // needn't call `ReleaseInstance`.

    static Ref<AssetOperation> Instantiate(const std::string& assetName, bool releaseOnDestroy,
                                           InstanceCallback<> callback, Handle<SceneNode> parent = nullptr,
                                           Keep keptTransform = Keep::Local);
    template <std::derived_from<Component> T>
    static Ref<AssetOperation> Instantiate(const std::string& assetName, bool releaseOnDestroy,
                                           InstanceCallback<T> callback, Handle<SceneNode> parent = nullptr,
                                           Keep keptTransform = Keep::Local) {
        return Instantiate(assetName, releaseOnDestroy, PickComponent(std::move(callback)), std::move(parent),
                           keptTransform);
    }

    static Ref<SizeOperationHandle> InstantiateWithSize(const std::string& assetName, bool releaseOnDestroy,
                                                        InstanceCallback<> callback, Handle<SceneNode> parent = nullptr,
                                                        Keep keptTransform = Keep::Local);
    template <std::derived_from<Component> T>
    static Ref<SizeOperationHandle>
    InstantiateWithSize(const std::string& assetName, bool releaseOnDestroy, InstanceCallback<T> callback,
                        Handle<SceneNode> parent = nullptr, Keep keptTransform = Keep::Local) {
        return InstantiateWithSize(assetName, releaseOnDestroy, PickComponent(std::move(callback)), std::move(parent),
                                   keptTransform);
    }

    /// Destroys a node that `Instantiate` has created, at the end of the frame. Null is ignored.
    static void ReleaseInstance(const Handle<SceneNode>& instance);

    // Loading scenes, and downloading assets. An `AddressableMapping` can replace the address of an asset, but not the
    // name of a scene.

    static Ref<AssetOperation> LoadScene(std::string sceneName, LoadSceneMode mode);
    static Ref<SizeOperationHandle> LoadSceneWithSize(const std::string& sceneName, LoadSceneMode mode);
    static Ref<AssetOperation> UnloadScene(Ref<AssetOperation> sceneLoad);

    static Ref<AssetOperation> LoadDependencies(std::vector<std::string> assetNames, bool skipAddressMapping = false);
    static Ref<SizeOperationHandle> LoadDependenciesWithSize(std::vector<std::string> assetNames);

private:
    static Ref<AssetOperation> LoadAssets(const WantedType& type, const std::string& assetName,
                                          const std::string& variantName);
    static Ref<AssetOperation> Deliver(Ref<AssetOperation> load, AssetCallback<Object> callback);

    template <class T>
    static AssetCallback<Object> Narrow(Completion<void(Ref<T>)> callback) {
        return [callback](Ref<Object> asset) { callback(asset.As<T>()); };
    }

    template <class T>
    static InstanceCallback<> PickComponent(Completion<void(Handle<T>)> callback) {
        return [callback](Handle<SceneNode> node) { callback(node ? node->GetComponent<T>() : nullptr); };
    }
};

} // namespace Nuvo
