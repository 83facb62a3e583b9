#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "ui/assets/operation_handle_container.h"

namespace Pellory {

class MapRoot;
class RealmConfig;
struct MinimapConfig;
struct MinimapConfigMapping;

/// Provides the maps and minimaps that are part of the game, even while the realm scene isn't loaded.
///
/// Each callback runs exactly once, immediately or later. It receives null if the map or minimap can't be read. If
/// `mapName` is null, the map of the current world is used. Load operations for which the request must wait are usually
/// added to `awaitedLoads`.
class RealmMapController final : public SingletonBehaviour<RealmMapController> {
public:
    using Operations = Ref<OperationHandleContainer>;

    /// Passes the initialized map to `onLoaded`.
    void GetMap(Completion<void(Ref<MapRoot>)> onLoaded, std::optional<std::string> mapName = {},
                const Operations& awaitedLoads = {});
    void GetMinimapConfig(std::optional<std::string> mapName, const Operations& awaitedLoads,
                          Completion<void(Ref<MinimapConfig>)> callback);

    static void Describe(Fields<RealmMapController>& fields);

protected:
    void OnCreate() override;

private:
    struct MapRequest {
        Completion<void(Ref<MapRoot>)> onLoaded;
        std::string mapName;
        Operations awaitedLoads;
    };

    /// This and the next function start to load an asset. If loading fails, it starts again when the asset is next
    /// needed.
    void LoadRealmConfig();
    void LoadMinimapConfigMapping();
    void OnRealmConfigLoaded(const Ref<RealmConfig>& config);
    void OnMinimapConfigMappingLoaded(const Ref<MinimapConfigMapping>& mapping);
    void Answer(const MapRequest& request);

    std::string realmConfigReference;
    std::string minimapConfigMappingReference;

    Ref<RealmConfig> realmConfig;
    Ref<AssetOperation> loadRealmConfigHandle;
    std::vector<MapRequest> queuedLoadActions;

    Ref<MinimapConfigMapping> minimapConfigMapping;
    Ref<AssetOperation> loadMinimapConfigMappingHandle;
    std::vector<Completion<>> queuedMinimapActions;
};

} // namespace Pellory
