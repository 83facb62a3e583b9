#include "ui/assets/asset_manager.h"

#include "engine/frame/frame_loop.h"
#include "engine/render/screen.h"
#include "foundation/singletons/singleton_utility.h"
#include "runtime/sort.h"
#include "ui/assets/addressable_mapping.h"
#include "ui/assets/asset_variant_config.h"
#include "ui/assets/context_assets.h"
#include "ui/assets/release_instance_on_destroy.h"

namespace Nuvo {
namespace {

struct State {
    State() {
        FrameLoop::OnShutdown().Add([this] {
            assetVariant.clear();
            addressableMapper = {};
            contextAssets.ReleaseAll();
        });
    }

    std::string assetVariant;
    AddressableMapper addressableMapper;
    ContextAssets contextAssets;
};

State& TheState() {
    // The state is never destroyed, because static objects may release assets while the program ends.
    static State& state = *new State;
    return state;
}

// Removes all `AddressableMapping`s when the game restarts. Some are for split tests, and the next player may be in
// other tests.
const ResetOnRestart resetMapper([] { TheState().addressableMapper = {}; });

/// Returns the address that replaces this one, for example in a split test, or else the address itself.
std::string AddressToLoad(const std::string& address) {
    return TheState().addressableMapper.GetMappedAddress(address);
}

std::vector<std::string> AddressesToLoad(std::vector<std::string> addresses) {
    for (std::string& address : addresses)
        address = AddressToLoad(address);
    return addresses;
}

void PickVariant(Ref<AssetVariantConfig> config) {
    if (config)
        TheState().assetVariant = config->VariantFor(static_cast<float>(Screen::Width()));
}

Wait UntilDone(Ref<Task> task) {
    return Until([task] { return task->IsDone(); });
}

} // namespace

void AssetManager::Initialize() {
    Addressables::Initialize()->Then([] { LoadAsset<AssetVariantConfig>(assetVariantConfigFileName, PickVariant); });
}

std::string AssetManager::AssetVariantName() {
    const std::string& variant = TheState().assetVariant;
    return variant.empty() ? defaultAssetVariantName : variant;
}

Routine AssetManager::UpdateCatalogs() {
    const Ref<AssetOperation> check = Addressables::CheckForCatalogUpdates();
    co_await UntilDone(check);
    const auto catalogs = check->Result().AsOrDefault<std::vector<std::string>>();
    if (catalogs.empty())
        co_return;
    // This is no error. Logged as one, it appears even after `Console::SetFilter(LogType::Error)`.
    Console::LogError("Updating Catalogs " + check->Result().ToString());
    co_await UntilDone(Addressables::UpdateCatalogs(catalogs));
}

Ref<Task> AssetManager::LoadAddressableMappings(std::string label) {
    const Ref<Task> applied = New<Task>();
    const Ref<AssetOperation> load = Addressables::LoadAll<AddressableMapping>({std::move(label)});
    load->Then([load, applied] {
        auto mappings = load->Result().AsOrDefault<std::vector<Ref<AddressableMapping>>>();
        // If several of these mappings contain the same address, the last one by name is used.
        SortBy(mappings, &AddressableMapping::Name);
        for (const Ref<AddressableMapping>& mapping : mappings) {
            TheState().addressableMapper.AddMapping(*mapping);
            Release(mapping);
        }
        applied->Complete();
    });
    return applied;
}

Ref<AssetOperation> AssetManager::LoadAsset(const WantedType& type, const std::string& assetName,
                                            AssetCallback<Object> callback, bool hasVariant) {
    Ref<AssetOperation> load = hasVariant ? LoadAssets(type, assetName, AssetVariantName())
                                          : Addressables::Load(AddressToLoad(assetName), type);
    return Deliver(std::move(load), std::move(callback));
}

Ref<AssetOperation> AssetManager::LoadAssets(const WantedType& type, const std::string& assetName,
                                             const std::string& variantName) {
    std::vector keys{AddressToLoad(assetName)};
    if (!variantName.empty())
        keys.push_back(variantName);
    return Addressables::LoadAll(std::move(keys), type);
}

Ref<AssetOperation> AssetManager::Deliver(Ref<AssetOperation> load, AssetCallback<Object> callback) {
    load->Then([load, callback = std::move(callback)] {
        // If the assets were loaded by address and variant, the result is a list.
        const Value& result = load->Result();
        callback((result.IsList() ? result.AsList().Get(0) : result).AsOrDefault<Ref<Object>>());
    });
    return load;
}

void AssetManager::Release(const Ref<Object>& asset) {
    if (asset)
        Addressables::Release(*asset);
}

// Loads an asset for `context`, the object that needs it. `hasVariant` says whether the asset has variants for
// different screen widths.
Ref<AssetOperation> AssetManager::LoadAssetWithContext(const WantedType& wanted, const Context& context,
                                                       const std::string& assetName, AssetCallback<Object> callback,
                                                       bool hasVariant) {
    const auto startLoad = [&](AssetCallback<Object> onLoaded) {
        return LoadAsset(wanted, assetName, std::move(onLoaded), hasVariant);
    };
    const ContextAssets::AssetKey key{wanted.type, assetName};
    return TheState().contextAssets.Load(key, context, std::move(callback), startLoad);
}

void AssetManager::ReleaseAssetsWithContext(const Context& context) {
    TheState().contextAssets.Release(context);
}

void AssetManager::ReleaseAllContextLoadedAssets() {
    TheState().contextAssets.ReleaseAll();
}

// `keptTransform` says whether the instance keeps its local or its world transform when it is added to `parent`.
Ref<AssetOperation> AssetManager::Instantiate(const std::string& assetName, bool releaseOnDestroy,
                                              InstanceCallback<> callback, Handle<SceneNode> parent,
                                              Keep keptTransform) {
    const Ref<AssetOperation> operation =
        Addressables::Instantiate(AddressToLoad(assetName), std::move(parent), keptTransform);
    operation->Then([operation, releaseOnDestroy, callback = std::move(callback)] {
        const Handle<SceneNode> instance = operation->ResultAs<SceneNode>();
        if (releaseOnDestroy && instance)
            instance->AddComponent<ReleaseInstanceOnDestroy>();
        callback(instance);
    });
    return operation;
}

// The returned operation first finds out how many bytes it must download, and then creates the instance.
Ref<SizeOperationHandle> AssetManager::InstantiateWithSize(const std::string& assetName, bool releaseOnDestroy,
                                                           InstanceCallback<> callback, Handle<SceneNode> parent,
                                                           Keep keptTransform) {
    const std::string address = AddressToLoad(assetName);
    return New<SizeOperationHandle>(Addressables::GetDownloadSize({address}), [=] {
        // `Instantiate` looks for a replacement again, but normally finds none.
        return Instantiate(address, releaseOnDestroy, callback, parent, keptTransform);
    });
}

void AssetManager::ReleaseInstance(const Handle<SceneNode>& instance) {
    if (instance)
        Addressables::ReleaseInstance(*instance);
}

Ref<AssetOperation> AssetManager::LoadScene(std::string sceneName, LoadSceneMode mode) {
    return Addressables::LoadScene(std::move(sceneName), mode);
}

Ref<SizeOperationHandle> AssetManager::LoadSceneWithSize(const std::string& sceneName, LoadSceneMode mode) {
    return New<SizeOperationHandle>(Addressables::GetDownloadSize({sceneName}),
                                    [=] { return LoadScene(sceneName, mode); });
}

Ref<AssetOperation> AssetManager::UnloadScene(Ref<AssetOperation> sceneLoad) {
    return Addressables::UnloadScene(std::move(sceneLoad));
}

Ref<AssetOperation> AssetManager::LoadDependencies(std::vector<std::string> assetNames, bool skipAddressMapping) {
    return Addressables::DownloadDependencies(skipAddressMapping ? assetNames : AddressesToLoad(assetNames));
}

Ref<SizeOperationHandle> AssetManager::LoadDependenciesWithSize(std::vector<std::string> assetNames) {
    const std::vector<std::string> addresses = AddressesToLoad(std::move(assetNames));
    return New<SizeOperationHandle>(Addressables::GetDownloadSize(addresses),
                                    [=] { return LoadDependencies(addresses, /*skipAddressMapping=*/true); });
}

} // namespace Nuvo
