/*
 * Answers requests for maps and minimaps from two assets, which start to load when the controller
 * is created. A request that comes too early is queued, and the handler of the finished load
 * answers the whole queue, even if loading failed. The two assets have separate handles and
 * queues, so neither waits for the other.
 */
#include "game/realm/scene/map/realm_map_controller.h"

#include "engine/data/type_registry.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/map/map_root.h"
#include "game/realm/scene/minimap/minimap_config.h"
#include "game/realm/scene/realm_config.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Returns the name of the current world's map. The name is empty until the server has sent the world.
std::string CurrentMapName() {
    // There may be no world yet, or a world without `meta`.
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    return world && world->meta ? world->meta->filename : "";
}

void AddTo(const RealmMapController::Operations& awaitedLoads, const Ref<AssetOperation>& load) {
    if (awaitedLoads && load)
        awaitedLoads->Add(load);
}

} // namespace

void RealmMapController::OnCreate() {
    SetInstance(this);
    LoadRealmConfig();
    LoadMinimapConfigMapping();
}

void RealmMapController::GetMap(Completion<void(Ref<MapRoot>)> onLoaded, std::optional<std::string> mapName,
                                const Operations& awaitedLoads) {
    // The name is settled now, so a queued request keeps its map even if the current world changes
    // before the answer.
    const MapRequest request{std::move(onLoaded), mapName ? *mapName : CurrentMapName(), awaitedLoads};
    if (realmConfig)
        return Answer(request);
    // The handler clears the handle when loading ends. A null handle without a configuration
    // therefore means that loading has to start again.
    if (!loadRealmConfigHandle)
        LoadRealmConfig();
    queuedLoadActions.push_back(request);
    AddTo(awaitedLoads, loadRealmConfigHandle);
}

void RealmMapController::GetMinimapConfig(std::optional<std::string> mapName, const Operations& awaitedLoads,
                                          Completion<void(Ref<MinimapConfig>)> callback) {
    const std::string name = mapName ? *mapName : CurrentMapName();
    // The lambda copies the name but reads `minimapConfigMapping` when it runs, so a queued answer
    // sees the mapping that has been loaded by then.
    const auto answer = [this, callback, name] {
        callback(minimapConfigMapping ? minimapConfigMapping->GetConfig(name) : nullptr);
    };
    if (minimapConfigMapping)
        return answer();
    if (!loadMinimapConfigMappingHandle)
        LoadMinimapConfigMapping();
    queuedMinimapActions.emplace_back(this, answer);
    AddTo(awaitedLoads, loadMinimapConfigMappingHandle);
}

void RealmMapController::LoadRealmConfig() {
    loadRealmConfigHandle = AssetManager::LoadAsset<RealmConfig>(AssetReference{realmConfigReference},
                                                                 {this, &RealmMapController::OnRealmConfigLoaded});
}

void RealmMapController::LoadMinimapConfigMapping() {
    loadMinimapConfigMappingHandle = AssetManager::LoadAsset<MinimapConfigMapping>(
        AssetReference{minimapConfigMappingReference}, {this, &RealmMapController::OnMinimapConfigMappingLoaded});
}

void RealmMapController::OnRealmConfigLoaded(const Ref<RealmConfig>& config) {
    // Cleared before the requests are answered, so that a callback that asks for another map after
    // a failure can start a new load.
    loadRealmConfigHandle = nullptr;
    realmConfig = config;
    if (config)
        config->Initialize();
    // `std::exchange` empties the queue before the loop. A callback may call `GetMap` and queue a
    // new request without changing the list that is being iterated.
    for (const MapRequest& request : std::exchange(queuedLoadActions, {}))
        Answer(request);
}

void RealmMapController::OnMinimapConfigMappingLoaded(const Ref<MinimapConfigMapping>& mapping) {
    loadMinimapConfigMappingHandle = nullptr;
    minimapConfigMapping = mapping;
    for (const Completion<>& answer : std::exchange(queuedMinimapActions, {}))
        answer();
}

void RealmMapController::Answer(const MapRequest& request) {
    // Loading the map itself is a further operation, so it is added to `awaitedLoads` as well.
    if (realmConfig)
        AddTo(request.awaitedLoads, realmConfig->GetMap(request.onLoaded, request.mapName));
    else
        request.onLoaded(nullptr);
}

void RealmMapController::Describe(Fields<RealmMapController>& fields) {
    fields.Add("realmConfig", &RealmMapController::realmConfigReference)
        .Add("minimapConfigMapping", &RealmMapController::minimapConfigMappingReference);
}

const Registration realmMapController([](TypeRegistry& types) { types.Add<RealmMapController>(); });

} // namespace Pellory
