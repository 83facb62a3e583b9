#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "ui/assets/operation_handle_container.h"

namespace Pellory {

class MapRoot;
class RealmConfig;
struct MinimapConfig;
struct MinimapConfigMapping;

/// The way to a map, also while the realm scene is not there. It loads what the game ships of them at its creation.
///
/// Each request is answered exactly once, now or later; with null when there is no such map or it cannot be read.
/// Without a name, it is about the current world's map. `operations` gets the loads that the request has to wait for.
class RealmMapController final : public SingletonBehaviour<RealmMapController> {
public:
    using Operations = Ref<OperationHandleContainer>;

    /// Gives an initialized map root.
    void GetMap(Completion<void(Ref<MapRoot>)> onLoaded, std::optional<std::string> mapName = {},
                const Operations& operations = {});
    void GetMinimapConfig(std::optional<std::string> mapName, const Operations& operations,
                          Completion<void(Ref<MinimapConfig>)> callback);

    static void Describe(Fields<RealmMapController>& fields);

protected:
    void OnCreate() override;

private:
    struct MapRequest {
        Completion<void(Ref<MapRoot>)> onLoaded;
        std::string mapName;
        Operations operations;
    };

    /// One that has failed is tried again with the next request.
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
