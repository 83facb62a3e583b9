/*
 * Finds maps by name and initializes them on demand. `Initialize` must run before `GetMap`,
 * because it fills the dictionary in which even the fallback to the first map is looked up.
 * Requests for a map that is still loading wait in a list, and a single completion answers them in
 * order.
 */
#include "game/realm/scene/realm_config.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/realm/scene/map/map_root.h"
#include "runtime/fields.h"

namespace Pellory {

void RealmConfig::Initialize() {
    for (const Ref<MapRoot>& mapRoot : mapRoots)
        mapRootDict.Set(mapRoot->MapName(), mapRoot);
    initialized = true;
}

bool RealmConfig::MapIsInitialized(const std::string& mapName) const {
    const Ref<MapRoot> mapRoot = mapRootDict.Get(mapName);
    if (!mapRoot)
        Logging::LogError("The requested map does not exist: " + mapName);
    return mapRoot && mapRoot->IsInitialized();
}

Ref<AssetOperation> RealmConfig::GetMap(Completion<void(Ref<MapRoot>)> onLoaded, const std::string& mapName) {
    const Ref<MapRoot> mapRoot = mapRootDict.Get(mapName);
    if (MapIsInitialized(mapName)) {
        onLoaded(mapRoot);
        return nullptr;
    }
    // If there is no map with this name, `MapIsInitialized` has logged that, and this uses the first one.
    if (!mapRoot && !mapRoots.empty())
        return GetMap(std::move(onLoaded), mapRoots.front()->MapName());
    // Only reached when `mapRoots` is empty.
    if (!mapRoot) {
        onLoaded(nullptr);
        return nullptr;
    }
    // Queued before the map's `Initialize` is called, so that the callback is found even if that
    // finishes immediately.
    onLoadedActions[mapName].push_back(std::move(onLoaded));
    const bool isAlreadyLoading = !mapRequests.Add(mapName);
    if (isAlreadyLoading)
        return nullptr;
    const auto onInitialized = [this, mapRoot, mapName] {
        // The request and its list are removed before the callbacks run, so a callback can ask for
        // the same map again, for example after a failed load.
        mapRequests.Remove(mapName);
        const std::vector<Completion<void(Ref<MapRoot>)>> callbacks = onLoadedActions.Get(mapName);
        onLoadedActions.Remove(mapName);
        for (const Completion<void(Ref<MapRoot>)>& callback : callbacks)
            callback(mapRoot->IsInitialized() ? mapRoot : nullptr);
    };
    return mapRoot->Initialize({this, onInitialized});
}

void RealmConfig::Describe(Fields<RealmConfig>& fields) {
    fields.Add("mapRoots", &RealmConfig::mapRoots);
}

const Registration realmConfig([](TypeRegistry& types) { types.Add<RealmConfig>(); });

} // namespace Pellory
