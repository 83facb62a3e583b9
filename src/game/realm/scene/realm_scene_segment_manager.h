#pragma once

#include "engine/math/vector.h"
#include "game/realm/records/realm_range.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/realm_camera_focusable.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

class BespokeGridWrapper;
class MapGroupLayerState;
class MapRoot;
class MinimapGrid;
class SegmentActorM3;
struct MapTileAsset;
struct MinimapConfig;

/// Lays out the map round what the camera sees: blocks of scenery with the plots on which sites stand, or the pictures
/// of the minimap. When these two change places, what is there stays until the other has loaded.
///
/// A block needs its map group's file, its own file and its scene template. Whenever one of them arrives,
/// `UpdateObjects` places what it can and asks for what is still missing, so nothing else depends on the order of
/// loads.
class RealmSceneSegmentManager final : public AbstractRealmSceneObjectManager, public IRealmCameraFocusable {
public:
    RealmSceneSegmentManager();
    ~RealmSceneSegmentManager() override;

    void Preload(const Ref<OperationHandleContainer>& operations) override;
    void OnWillPresent() override {}
    void RenderRangeChanged(bool spawn, bool forceRemoveNull) override;
    void OnDisplayModeTransitionTrigger(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    /// These are about sites, whose plots it has placed.
    bool FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) override;
    bool FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>& realmObject) override;
    void ReleaseFocusTargetComponent() override {}

    static void Describe(Fields<RealmSceneSegmentManager>& fields);

private:
    using Operations = Ref<OperationHandleContainer>;

    /// Of what is placed in the present mode, in tiles. The server's segments may be of another size. Nothing while the
    /// world or its map is not known, or makes no sense.
    std::optional<Vector2Int> GetCellSize() const;
    void UpdateObjects(const Operations& operations);
    void DropOutside(const RealmRange& range);
    void DropBlocks();
    void DropMinimap();

    /// These two place the cell if it is not there yet, and say whether it can be seen.
    bool ShowBlock(const RealmRange& cell, Vector2Int grid, const Operations& operations);
    bool ShowMinimapGrid(const RealmRange& cell, Vector2Int grid, bool offMap);
    /// Null until it is ready to be placed.
    Ref<BespokeGridWrapper> FindBespokeGrid(Vector2Int grid, const Operations& operations);
    void LoadBespokeGrid(const std::string& address, Vector2Int grid, const Operations& operations);
    void InstantiateBespokeGrid(const BespokeGridWrapper& wrapper, const RealmRange& cell);
    void UpdateZones();
    void UpdateZone(const RealmRange& cell, const SegmentActorM3& block) const;
    void DestroyBlock(const RealmRange& cell);

    void InstantiateMinimapGrid(const RealmRange& cell, Vector2Int grid, bool offMap);
    void DestroyMinimapGrid(const RealmRange& cell);

    Ref<SceneNode> minimapTemplate;

    Ref<MapRoot> mapRoot;
    Ref<MinimapConfig> minimapConfig;
    Dictionary<Vector2Int, MapTileAsset> tileAssetMapping;

    Ref<MapGroupLayerState> mainLayerState;
    Ref<MapGroupLayerState> zoneLayerState;
    /// By address; each serves all blocks that look alike.
    Dictionary<std::string, Ref<BespokeGridWrapper>> bespokeGridWrappers;
    HashSet<std::string> pendingBespokeGrids;

    Dictionary<RealmRange, Handle<SegmentActorM3>> bespokeGridInstances;
    Dictionary<RealmRange, Handle<MinimapGrid>> minimapGridInstances;
    bool isActive = false;
};

} // namespace Pellory
