#pragma once

#include "engine/scene/component.h"
#include "ui/assets/size_operation_handle.h"

namespace Nuvo {

/// Hears of a loaded asset, or null when the load failed.
template <class T>
using AssetCallback = Completion<void(Ref<T>)>;

/// Hears of a new node or its component, or null when there is none.
template <class T = SceneNode>
using InstanceCallback = Completion<void(Handle<T>)>;

/// Names one asset for good: no mapping redirects it.
struct AssetReference {
    std::string address;
};

/// The one road to assets by address. To the engine's `Addressables` it adds redirected addresses,
/// variants by screen width, and assets shared among contexts. A restart leaves it as it is.
///
///     AssetManager::LoadAssetWithContext<Sprite>(this, address, {this, &Portrait::Show});
///     AssetManager::ReleaseAssetsWithContext(this);
class AssetManager {
public:
    /// Any object that holds assets on its own account.
    using Context = Handle<const Object>;

    static constexpr const char* assetVariantConfigFileName = "AssetVariantConfig";
    static constexpr const char* defaultAssetVariantName = "xxhdpi";

    /// Picks the variant for this screen. Nothing else needs it.
    static void Initialize();
    static std::string AssetVariantName();
    static Routine UpdateCatalogs();
    /// Applies every `AddressableMapping` with that label, in the order of their names.
    static Ref<Task> LoadAddressableMappings(std::string label);

    // Loading. Each load takes a hold on its asset, which `Release` gives back.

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

    /// Gives a list: the assets at that address or with that label, narrowed to a variant if one is named.
    template <class T>
    static Ref<AssetOperation> LoadAssets(const std::string& assetName, const std::string& variantName = {}) {
        return LoadAssets(WantedType::Of<T>(), assetName, variantName);
    }

    /// Gives a component of a template's root.
    template <class T>
    static Ref<AssetOperation> LoadPrefab(const std::string& assetName, AssetCallback<T> callback,
                                          bool hasVariant = false) {
        const auto pick = [callback](Ref<SceneNode> node) { callback(node ? node->GetComponent<T>() : nullptr); };
        return LoadAsset<SceneNode>(assetName, pick, hasVariant);
    }

    /// Null is allowed.
    static void Release(const Ref<Object>& asset);

    /// One load serves all contexts. If it is over already, the callback runs inside this call.
    template <class T>
    static Ref<AssetOperation> LoadAssetWithContext(const Context& context, const std::string& assetName,
                                                    AssetCallback<T> callback = {}, bool hasVariant = false) {
        return LoadAssetWithContext(WantedType::Of<T>(), context, assetName, Narrow(std::move(callback)), hasVariant);
    }
    static Ref<AssetOperation> LoadAssetWithContext(const WantedType& type, const Context& context,
                                                    const std::string& assetName, AssetCallback<Object> callback,
                                                    bool hasVariant = false);

    /// Also drops the context's callbacks that still wait.
    static void ReleaseAssetsWithContext(const Context& context);
    static void ReleaseAllContextLoadedAssets();

    // Instances. A managed one is simply destroyed; any other goes to `ReleaseInstance`.

    static Ref<AssetOperation> Instantiate(const std::string& assetName, bool managed, InstanceCallback<> callback,
                                           Handle<SceneNode> parent = nullptr, Keep keep = Keep::Local);
    template <std::derived_from<Component> T>
    static Ref<AssetOperation> Instantiate(const std::string& assetName, bool managed, InstanceCallback<T> callback,
                                           Handle<SceneNode> parent = nullptr, Keep keep = Keep::Local) {
        return Instantiate(assetName, managed, PickComponent(std::move(callback)), std::move(parent), keep);
    }

    static Ref<SizeOperationHandle> InstantiateWithSize(const std::string& assetName, bool managed,
                                                        InstanceCallback<> callback, Handle<SceneNode> parent = nullptr,
                                                        Keep keep = Keep::Local);
    template <std::derived_from<Component> T>
    static Ref<SizeOperationHandle> InstantiateWithSize(const std::string& assetName, bool managed,
                                                        InstanceCallback<T> callback,
                                                        Handle<SceneNode> parent = nullptr, Keep keep = Keep::Local) {
        return InstantiateWithSize(assetName, managed, PickComponent(std::move(callback)), std::move(parent), keep);
    }

    /// Destroys it at the end of the frame. Null is allowed.
    static void ReleaseInstance(const Handle<SceneNode>& instance);

    // Scenes, whose names are never mapped, and downloads.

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
