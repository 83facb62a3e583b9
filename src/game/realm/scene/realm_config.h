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

/// The maps that the game ships, by name. `RealmMapController` loads it and is the way to a map.
class RealmConfig final : public Asset {
public:
    /// Files the map roots by name. Of two with one name, the later counts.
    void Initialize();
    bool IsInitialized() const { return initialized; }
    /// Whether the map can be read at once. False, with an error line, for a name that is not listed.
    bool MapIsInitialized(const std::string& mapName) const;
    /// Calls back exactly once, in the order of the requests: with the initialized root, or with null when it cannot be
    /// read. A server may name a map that the game does not ship, or none: the first stands in for it. Returns the load
    /// that this request has started, if it has.
    Ref<AssetOperation> GetMap(Completion<void(Ref<MapRoot>)> onLoaded, const std::string& mapName);

    static void Describe(Fields<RealmConfig>& fields);

private:
    std::vector<Ref<MapRoot>> mapRoots;
    Dictionary<std::string, Ref<MapRoot>> mapRootDict;
    /// Those whose root is being initialized.
    HashSet<std::string> mapRequests;
    Dictionary<std::string, std::vector<Completion<void(Ref<MapRoot>)>>> onLoadedActions;
    bool initialized = false;
};

} // namespace Pellory
