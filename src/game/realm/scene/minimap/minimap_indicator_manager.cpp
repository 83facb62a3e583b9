/*
 * Puts the zone names and a camera indicator on the minimap. `Preload` requests the map and its
 * minimap configuration, which the labels need. `Start` remembers the camera's position, requests
 * the indicator and spawns the labels. The indicator arrives through a callback, possibly after
 * the minimap has closed again, so the callback checks the state before keeping it. Each camera
 * move places the indicator and the labels anew.
 */
#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/data/type_registry.h"
#include "foundation/pools/base_object_pool.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/map/map_root.h"
#include "game/realm/scene/map/realm_map_controller.h"
#include "game/realm/scene/minimap/abstract_minimap_manager.h"
#include "game/realm/scene/minimap/minimap_config.h"
#include "game/realm/scene/minimap/minimap_zone_label.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

/// Shows the names of the city's zones on the minimap. It also marks the place that the camera showed before the
/// minimap was opened.
class MinimapIndicatorManager final : public AbstractMinimapManager {
public:
    void Preload(const Ref<OperationHandleContainer>& awaitedLoads) override;

    static void Describe(Fields<MinimapIndicatorManager>& fields);

protected:
    void Start() override;
    void Cleanup() override;
    void OnCameraMoved() override;

private:
    void InstantiateIndicator();
    void InstantiateZoneLabels();

    std::string cameraIndicatorAddress;
    Ref<MapRoot> mapRoot;
    Ref<MinimapConfig> minimapConfig;
    // Set in `Start` and not changed by later camera moves, so the indicator keeps marking the
    // same place in the world while the player looks around.
    Vector3 cameraPositionBeforeMinimap;
    Handle<RectTransform> cameraIndicatorTransform;
    std::vector<Handle<MinimapZoneLabel>> zoneLabels;
};

} // namespace

// The two results are stored independently, so either can come first. Until both are there,
// `InstantiateZoneLabels` does nothing.
void MinimapIndicatorManager::Preload(const Ref<OperationHandleContainer>& awaitedLoads) {
    const auto onMapLoaded = [this](const Ref<MapRoot>& map) { mapRoot = map; };
    const auto onConfigLoaded = [this](const Ref<MinimapConfig>& config) { minimapConfig = config; };
    RealmMapController::Instance().GetMap({this, onMapLoaded}, /*mapName=*/{}, awaitedLoads);
    RealmMapController::Instance().GetMinimapConfig(/*mapName=*/{}, awaitedLoads, {this, onConfigLoaded});
}

void MinimapIndicatorManager::Start() {
    cameraPositionBeforeMinimap = Scene().GetCameraController().CameraTransform().Position();
    InstantiateIndicator();
    InstantiateZoneLabels();
    OnCameraMoved();
}

void MinimapIndicatorManager::Cleanup() {
    // Emptying the member lets the next `Start` accept a new indicator, since the load callback
    // rejects one while another is set.
    if (const Handle<RectTransform> indicator = std::exchange(cameraIndicatorTransform, nullptr))
        indicator->Node().Destroy();
    for (const Handle<MinimapZoneLabel>& label : std::exchange(zoneLabels, {})) {
        if (label)
            label->Despawn();
    }
}

void MinimapIndicatorManager::InstantiateIndicator() {
    // If the minimap is closed and reopened during a load, two indicators can arrive. The first is
    // kept and the second destroyed.
    const auto onLoaded = [this](Handle<SceneNode> indicator) {
        if (!indicator)
            return;
        // Drops this indicator if the minimap was closed while the indicator was loading, or if there already is
        // another one.
        if (displayMode != RealmDisplayMode::MINIMAP || cameraIndicatorTransform)
            return indicator->Destroy();
        cameraIndicatorTransform = indicator->GetComponent<RectTransform>();
        // The call in `Start` may have run before the indicator existed, so it is placed now and
        // doesn't wait for the next camera move.
        OnCameraMoved();
    };
    AssetManager::Instantiate(cameraIndicatorAddress, /*releaseOnDestroy=*/true, InstanceCallback<>{this, onLoaded},
                              &Canvases().minimapIndicatorArea->Node());
}

void MinimapIndicatorManager::InstantiateZoneLabels() {
    // The map gives the grid size and the configuration gives the names. Labels are made only in
    // `Start`, so data that arrives later is used the next time the minimap opens.
    if (!mapRoot || !minimapConfig || !minimapConfig->zoneLayout)
        return;
    for (const ZoneTextSegment& zone : minimapConfig->zoneLayout->zoneLabelCoordinates) {
        // If the pool returns no label, the remaining zones are skipped. Labels that were already
        // spawned stay in `zoneLabels`, and `Cleanup` despawns them.
        const Handle<MinimapZoneLabel> label = Canvases().zoneLabelObjectPool->Spawn<MinimapZoneLabel>();
        if (!label)
            return;
        // `segment` is a position that is counted in blocks.
        const auto tilesPerBlock = static_cast<float>(mapRoot->GetMapProperties().gridSize);
        // With a grid size of 10, the segment (2.5, 1) becomes the tile position (25, 10). The
        // fraction is kept, so a name can stand between two cells.
        const Vector2 tile = zone.segment * tilesPerBlock;
        label->SetLabelText(zone.text);
        label->worldPosition = RealmUtility::FloatRealmCoordinateToRealmPosition(tile.x, tile.y);
        zoneLabels.push_back(label);
    }
}

void MinimapIndicatorManager::OnCameraMoved() {
    // The indicator is null until its load has finished. It has no `worldPosition` of its own, so
    // its place is calculated from the remembered camera position and not through `PlaceOnCanvas`.
    if (cameraIndicatorTransform) {
        cameraIndicatorTransform->SetAnchoredPosition(RealmUtility::CalculatePositionOnCanvas(
            *Scene().GetCameraController().cameraComponent, cameraPositionBeforeMinimap, *Canvases().canvas,
            *Canvases().minimapIndicatorArea));
    }
    for (const Handle<MinimapZoneLabel>& label : zoneLabels)
        PlaceOnCanvas(*label);
}

void MinimapIndicatorManager::Describe(Fields<MinimapIndicatorManager>& fields) {
    // Only the indicator's address is registered. The map, the configuration and the spawned
    // objects are set while the game runs.
    fields.Inherit<AbstractRealmSceneObjectManager>().Add("cameraIndicator",
                                                          &MinimapIndicatorManager::cameraIndicatorAddress);
}

const Registration minimapIndicatorManager([](TypeRegistry& types) { types.Add<MinimapIndicatorManager>(); });

} // namespace Pellory
