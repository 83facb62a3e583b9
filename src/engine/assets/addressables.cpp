#include "engine/assets/addressables.h"

#include "engine/assets/assets.h"
#include "engine/assets/catalogue.h"
#include "engine/assets/load_pace.h"
#include "engine/assets/text_asset.h"
#include "engine/frame/frame_loop.h"

#include <algorithm>

namespace Engine {
namespace {

struct RequestState {
    RequestState() {
        FrameLoop::OnShutdown().Add([this] {
            useCounts.Clear();
            instances.Clear();
            // Removes the callbacks of the pending operations, which will never end now. These callbacks often own the
            // operation itself, so its memory would otherwise never be freed.
            for (const Ref<AssetOperation>& operation : std::exchange(pending, {}))
                static_cast<Task&>(*operation) = Task();
        });
    }

    Dictionary<Handle<const Object>, int> useCounts;
    HashSet<Handle<SceneNode>> instances;
    HashSet<Ref<AssetOperation>> pending;
};

RequestState& TheRequestState() {
    static RequestState state;
    return state;
}

/// Counts one more use of the asset, which `Addressables::Release` ends. Returns the asset.
Ref<Object> Retain(Ref<Object> asset) {
    ++TheRequestState().useCounts[asset];
    return asset;
}

Ref<AssetOperation> NewOperation() {
    const Ref<AssetOperation> operation = New<AssetOperation>();
    TheRequestState().pending.Add(operation);
    operation->Then([operation] { TheRequestState().pending.Remove(operation); });
    return operation;
}

} // namespace

Ref<AssetOperation> Addressables::Start(std::function<Value()> work) {
    const Ref<AssetOperation> operation = NewOperation();
    LoadPace::Run([operation, work = std::move(work)] { operation->EndWith([&] { operation->result = work(); }); });
    return operation;
}

Ref<AssetOperation> Addressables::Initialize() {
    return Start([] { return Catalogue::Current().Entries().size(); });
}

Ref<AssetOperation> Addressables::Load(std::string address, WantedType wanted) {
    return Start([=] { return Retain(Assets::Get(address, wanted)); });
}

Ref<AssetOperation> Addressables::LoadAll(std::vector<std::string> keys, WantedType wanted) {
    return Start([=] {
        const ListRef assets;
        for (const Ref<Object>& asset : Assets::FindAll(keys, wanted))
            assets.Add(Retain(asset));
        if (assets.IsEmpty())
            throw KeyNotFoundError("There is no " + ShortTypeName(wanted.type) + " for '" + Join(keys, "' and '") +
                                   "'");
        return assets;
    });
}

void Addressables::Release(const Object& asset) {
    int* count = TheRequestState().useCounts.Find(&asset);
    if (!count || --*count > 0)
        return;
    TheRequestState().useCounts.Remove(&asset);
    // Removes a `TextAsset` from the cache, because it may be large. All other assets stay there.
    if (dynamic_cast<const TextAsset*>(&asset))
        Assets::Forget(asset);
}

int Addressables::HoldCount(const Object& asset) {
    return TheRequestState().useCounts.Get(&asset);
}

Ref<AssetOperation> Addressables::Instantiate(std::string address, Handle<SceneNode> parent, Keep keptTransform) {
    const Ref<AssetOperation> operation = NewOperation();
    // The parent may be destroyed at any time before the instance is placed. Its handle is then null, but still has an
    // `Identity`. The operation fails without logging an error, because it is normal that a screen closes while its
    // parts are loading.
    const auto failIfParentIsGone = [=, wasGivenParent = parent.Identity() != nullptr] {
        const bool isGone = wasGivenParent && !parent;
        if (isGone)
            operation->Fail(std::make_exception_ptr(InvalidOperationError("The parent of '" + address + "' is gone")));
        return isGone;
    };
    const auto placeInstance = [=](const Assets::Prepared& placePreparedNode) {
        if (failIfParentIsGone())
            return;
        operation->EndWith([&] {
            const Handle<SceneNode> instance = placePreparedNode(parent, keptTransform);
            TheRequestState().instances.RemoveWhere([](const Handle<SceneNode>& each) { return !each; });
            TheRequestState().instances.Add(instance);
            operation->result = instance;
        });
    };
    LoadPace::Run([=] {
        if (failIfParentIsGone())
            return;
        try {
            const Assets::Prepared placePreparedNode = Assets::Prepare(address);
            // `LoadPace::Run` always waits for a later frame, which is only necessary if the loading time per frame is
            // limited.
            if (LoadPace::limit)
                LoadPace::Run([=] { placeInstance(placePreparedNode); });
            else
                placeInstance(placePreparedNode);
        } catch (const std::exception&) {
            const auto rethrow = [] { throw; };
            operation->EndWith(rethrow);
        }
    });
    return operation;
}

bool Addressables::ReleaseInstance(SceneNode& instance) {
    if (!TheRequestState().instances.Remove(&instance))
        return false;
    instance.Destroy();
    return true;
}

Ref<AssetOperation> Addressables::LoadScene(std::string address, LoadSceneMode mode) {
    const Ref<AssetOperation> operation = NewOperation();
    const Ref<SceneLoad> load = SceneManager::LoadScene(std::move(address), mode);
    // This callback belongs to `load`, and also uses it. So both keep each other in memory until `load` has ended. A
    // task then releases its callbacks.
    load->Then({load, [operation, load] {
                    operation->result = load->scene;
                    operation->EndAs(*load);
                }});
    return operation;
}

Ref<AssetOperation> Addressables::UnloadScene(Ref<AssetOperation> load) {
    const Handle<Scene> scene = load->ResultAs<Scene>();
    // The exception makes the returned operation fail.
    if (!scene)
        return Start([]() -> Value { throw InvalidOperationError("The scene to unload is not loaded"); });
    const Ref<AssetOperation> operation = NewOperation();
    SceneManager::UnloadScene(scene)->Then({operation, &Task::Complete});
    return operation;
}

Ref<AssetOperation> Addressables::Locate(std::string key) {
    return Start([=] {
        const std::vector<const CatalogueEntry*> entriesAtAddress = Catalogue::Current().Find(key);
        const ListRef files;
        for (const CatalogueEntry& entry : Catalogue::Current().Entries()) {
            if (entry.labels.Contains(key) || std::ranges::count(entriesAtAddress, &entry) > 0)
                files.Add(entry.path.string());
        }
        return files;
    });
}

Ref<AssetOperation> Addressables::GetDownloadSize(std::vector<std::string>) {
    return Start([] { return int64_t{0}; });
}

Ref<AssetOperation> Addressables::DownloadDependencies(std::vector<std::string>) {
    return Start([] { return Value(); });
}

Ref<AssetOperation> Addressables::CheckForCatalogUpdates() {
    return Start([] { return ListRef(); });
}

Ref<AssetOperation> Addressables::UpdateCatalogs(std::vector<std::string>) {
    return Start([] { return Value(); });
}

} // namespace Engine
