#pragma once

#include "engine/assets/asset.h"
#include "runtime/callback.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

namespace Engine {
class AssetOperation;
}

namespace Pellory {

class MapRoot;

/// The maps that are part of the game. To get a map, call `RealmMapController`, which loads this asset.
class RealmConfig final : public Asset {
public:
    /// Fills the dictionary in which `GetMap` finds maps by their names. If two maps have the same name, the later one
    /// is used.
    void Initialize();
    bool IsInitialized() const { return initialized; }
    /// Whether the map can be read immediately. If no map has this name, logs an error and returns false.
    bool MapIsInitialized(const std::string& mapName) const;
    /// Passes the initialized map to `onLoaded`, or null if the map can't be read. If no map has this name, the first
    /// map is used, because the server may name a map that this version of the game doesn't have. Returns the load
    /// operation that this request has started, or null.
    Ref<AssetOperation> GetMap(Completion<void(Ref<MapRoot>)> onLoaded, const std::string& mapName);

    static void Describe(Fields<RealmConfig>& fields);

private:
    std::vector<Ref<MapRoot>> mapRoots;
    Dictionary<std::string, Ref<MapRoot>> mapRootDict;
    /// The names of the maps that are being initialized.
    HashSet<std::string> mapRequests;
    Dictionary<std::string, std::vector<Completion<void(Ref<MapRoot>)>>> onLoadedActions;
    bool initialized = false;
};

} // namespace Pellory
