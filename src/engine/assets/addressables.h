#pragma once

#include "engine/frame/task.h"
#include "engine/scene/scene_manager.h"
#include "runtime/codec.h"

namespace Engine {

/// One request to `Addressables`. Callbacks passed to `Then` run when it ends, whether it has succeeded or not.
class AssetOperation : public Task {
public:
    /// Returns 1 if the request has ended, and otherwise 0. There is nothing in between, because no asset needs to be
    /// downloaded.
    float PercentComplete() const { return IsDone() ? 1 : 0; }

    /// The result, as described at the function that made the request. Null until the request has succeeded.
    const Value& Result() const { return result; }

    /// The result as an object of type `T`. Null if the result isn't a `T`, or if the object has been destroyed.
    template <class T>
    Handle<T> ResultAs() const {
        return result.AsOrDefault<Handle<T>>();
    }

private:
    friend class Addressables;

    Value result;
};

/// Loads assets by address or label. A request never ends within the function that makes it, but in a later frame. If
/// the engine shuts down before that, the request never ends.
class Addressables {
public:
    /// Creates the index of the data files in advance. Otherwise, the first request creates it.
    static Ref<AssetOperation> Initialize();

    /// Loads an asset, which becomes the result. This raises the asset's `HoldCount` by one, and `Release` lowers it
    /// again.
    template <class T>
    static Ref<AssetOperation> Load(std::string address) {
        return Load(std::move(address), WantedType::Of<T>());
    }
    static Ref<AssetOperation> Load(std::string address, WantedType wanted);

    /// Loads the assets that match all keys. Each key is an address or a label. The result is a list of the assets, and
    /// the `HoldCount` of each rises by one. The request fails if there are none.
    template <class T>
    static Ref<AssetOperation> LoadAll(std::vector<std::string> keys) {
        return LoadAll(std::move(keys), WantedType::Of<T>());
    }
    static Ref<AssetOperation> LoadAll(std::vector<std::string> keys, WantedType wanted);

    /// Lowers an asset's `HoldCount` by one. A `TextAsset` leaves the cache when its count reaches 0, so its next load
    /// reads the file again.
    static void Release(const Object& asset);
    static int HoldCount(const Object& asset);

    /// Creates the node that the data at this address describes. The node becomes the result. The request fails if
    /// `parent` is destroyed before the node is ready.
    static Ref<AssetOperation> Instantiate(std::string address, Handle<SceneNode> parent = nullptr,
                                           Keep keptTransform = Keep::Local);
    /// Destroys a node that `Instantiate` has created. For any other node, it does nothing and returns false.
    static bool ReleaseInstance(SceneNode& instance);

    /// Loads a scene. The result is the `Scene`.
    static Ref<AssetOperation> LoadScene(std::string address, LoadSceneMode mode);
    /// Unloads the scene that the request `load` has loaded. Fails if that request hasn't succeeded, or if the scene no
    /// longer exists.
    static Ref<AssetOperation> UnloadScene(Ref<AssetOperation> load);

    /// Finds all files with this label or address. The result is a list of their paths.
    static Ref<AssetOperation> Locate(std::string key);
    /// The result is the number of bytes to download. It is always 0, because all assets are shipped with the game.
    static Ref<AssetOperation> GetDownloadSize(std::vector<std::string> keys);
    static Ref<AssetOperation> DownloadDependencies(std::vector<std::string> keys);

    /// The result is a list of the catalogues that can be updated. It is always empty, because the only catalogue is
    /// shipped with the game.
    static Ref<AssetOperation> CheckForCatalogUpdates();
    static Ref<AssetOperation> UpdateCatalogs(std::vector<std::string> catalogs);

private:
    static Ref<AssetOperation> Start(std::function<Value()> work);
};

} // namespace Engine
