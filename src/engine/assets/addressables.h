#pragma once

#include "engine/frame/task.h"
#include "engine/scene/scene_manager.h"
#include "runtime/codec.h"

namespace Engine {

/// One request to `Addressables`. `Then` is its completion event, whether it succeeded or not.
class AssetOperation : public Task {
public:
    /// From 0 to 1. Everything is on the device, so nothing lies between.
    float PercentComplete() const { return IsDone() ? 1 : 0; }

    /// What the request's comment names; null until it has succeeded.
    const Value& Result() const { return result; }

    /// The result as an object; null when there is none, or when it has been destroyed since.
    template <class T>
    Handle<T> ResultAs() const {
        return result.AsOr<Handle<T>>();
    }

private:
    friend class Addressables;

    Value result;
};

/// Assets by address or label. No request completes inside the call that made it, and every one
/// completes: at the start of the next frame, with its result, or failed and logged.
class Addressables {
public:
    /// Indexes the data, which otherwise happens on first use.
    static Ref<AssetOperation> Initialize();

    /// Gives the asset, and takes a hold on it.
    template <class T>
    static Ref<AssetOperation> Load(std::string address) {
        return Load(std::move(address), WantedType::Of<T>());
    }
    static Ref<AssetOperation> Load(std::string address, WantedType wanted);

    /// Gives a list of the assets that answer to every key, each an address or a label, and takes a
    /// hold on each. Fails when there are none.
    template <class T>
    static Ref<AssetOperation> LoadAll(std::vector<std::string> keys) {
        return LoadAll(std::move(keys), WantedType::Of<T>());
    }
    static Ref<AssetOperation> LoadAll(std::vector<std::string> keys, WantedType wanted);

    /// Gives back one hold. An asset without holds may be read again at its next load.
    static void Release(const Object& asset);
    static int HoldCount(const Object& asset);

    /// Gives the new node. Fails when `parent` was given and is gone by then.
    static Ref<AssetOperation> Instantiate(std::string address, Handle<SceneNode> parent = nullptr,
                                           Keep keep = Keep::Local);
    /// Destroys a node that `Instantiate` made. False, with nothing done, for any other.
    static bool ReleaseInstance(SceneNode& instance);

    /// Gives the `Scene`.
    static Ref<AssetOperation> LoadScene(std::string address, LoadSceneMode mode);
    /// Fails when the load did not succeed or its scene is gone already.
    static Ref<AssetOperation> UnloadScene(Ref<AssetOperation> load);

    /// Gives a list that names every file with that label or at that address.
    static Ref<AssetOperation> Locate(std::string key);
    /// Gives the bytes to download, which for shipped assets is 0.
    static Ref<AssetOperation> GetDownloadSize(std::vector<std::string> keys);
    static Ref<AssetOperation> DownloadDependencies(std::vector<std::string> keys);

    /// Gives the list of catalogues that have an update; the shipped one never has.
    static Ref<AssetOperation> CheckForCatalogUpdates();
    static Ref<AssetOperation> UpdateCatalogs(std::vector<std::string> catalogs);

private:
    static Ref<AssetOperation> Start(std::function<Value()> work);
};

} // namespace Engine
