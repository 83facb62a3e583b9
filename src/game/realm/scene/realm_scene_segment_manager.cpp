#include "engine/camera/camera.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/math/vector.h"
#include "foundation/logging/logging.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/realm_range.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "game/realm/scene/map/bespoke_grid_wrapper.h"
#include "game/realm/scene/map/map_group_wrapper.h"
#include "game/realm/scene/map/map_root.h"
#include "game/realm/scene/map/realm_map_controller.h"
#include "game/realm/scene/map/segment_actor_m3.h"
#include "game/realm/scene/map_group_layer_state.h"
#include "game/realm/scene/minimap/minimap_config.h"
#include "game/realm/scene/minimap/minimap_grid.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_camera_focusable.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/dictionary.h"
#include "runtime/fields.h"
#include "runtime/hash_set.h"
#include "ui/camera/camera_focus_target_component.h"

namespace Pellory {
namespace {

/// Places the parts of the map that the camera sees: blocks of scenery with the plots for sites, or the pictures of the
/// minimap. When the display mode changes, the old parts stay until the new ones have loaded.
///
/// A block can be placed when three assets have loaded, one after the other: the file of its map group, its own file
/// and its scene template. `UpdateObjects` places the blocks that are ready, and requests what the others still need.
class RealmSceneSegmentManager final : public AbstractRealmSceneObjectManager, public IRealmCameraFocusable {
public:
    RealmSceneSegmentManager();
    ~RealmSceneSegmentManager() override;

    void Preload(const Ref<OperationHandleContainer>& awaitedLoads) override;
    void OnWillPresent() override {}
    void RenderRangeChanged(bool spawn, bool removeDeleted) override;
    void OnDisplayModeTransitionTrigger(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    /// This and the next function only find sites, because this manager places the plots on which sites stand. For
    /// other objects, they return false.
    bool FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) override;
    bool FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>& realmObject) override;
    void ReleaseFocusTargetComponent() override {}

    static void Describe(Fields<RealmSceneSegmentManager>& fields);

private:
    using SharedLoads = Ref<OperationHandleContainer>;

    /// Returns the size of a grid cell in tiles. Each cell contains a block of scenery or, on the minimap, a picture.
    /// Returns null if the world or its map is unknown or invalid.
    std::optional<Vector2Int> GetCellSize() const;
    void UpdateObjects(const SharedLoads& awaitedLoads = nullptr);
    void DropOutside(const RealmRange& range);
    void RemovePlacedBlocks();
    void RemovePlacedPictures();

    /// This and the next function place a block or a picture of the minimap, unless it is already placed. They return
    /// false if the block can't be placed yet, or if the picture is still loading. `cell` contains the tiles of the
    /// grid cell, and `gridCoords` are its column and row in the grid.
    bool ShowBlock(const RealmRange& cell, Vector2Int gridCoords, const SharedLoads& awaitedLoads);
    bool ShowPicture(const RealmRange& cell, Vector2Int gridCoords, bool isOffMap);
    /// Returns the block of scenery for a grid cell. A block consists of a data file and a scene template. If they
    /// aren't loaded yet, returns null and, if possible, starts to load them.
    Ref<BespokeGridWrapper> GetOrLoadBlock(Vector2Int gridCoords, const SharedLoads& awaitedLoads);
    void LoadBlock(const std::string& address, Vector2Int gridCoords, const SharedLoads& awaitedLoads);
    void PlaceBlock(const BespokeGridWrapper& loadedBlock, const RealmRange& cell);
    void UpdateZones();
    void UpdateZone(const RealmRange& cell, const SegmentActorM3& block) const;
    void DestroyBlock(const RealmRange& cell);

    void PlacePicture(const RealmRange& cell, Vector2Int gridCoords, bool isOffMap);
    void DestroyPicture(const RealmRange& cell);

    Ref<SceneNode> minimapTemplate;

    Ref<MapRoot> mapRoot;
    Ref<MinimapConfig> minimapConfig;
    Dictionary<Vector2Int, MapTileAsset> tileAssetMapping;

    Ref<MapGroupLayerState> mainMapGroups;
    Ref<MapGroupLayerState> zoneMapGroups;
    /// The keys are the addresses of the blocks' files. Grid cells that show the same block share one wrapper.
    Dictionary<std::string, Ref<BespokeGridWrapper>> loadedBlocks;
    HashSet<std::string> pendingBlocks;

    Dictionary<RealmRange, Handle<SegmentActorM3>> placedBlocks;
    Dictionary<RealmRange, Handle<MinimapGrid>> placedPictures;
    bool isActive = false;
};

int FloorDivide(int value, int size) {
    return static_cast<int>(std::floor(static_cast<float>(value) / static_cast<float>(size)));
}

void AddTo(const Ref<OperationHandleContainer>& awaitedLoads, const Ref<AssetOperation>& load) {
    if (awaitedLoads && load)
        awaitedLoads->Add(load);
}

} // namespace

RealmSceneSegmentManager::RealmSceneSegmentManager()
    : mainMapGroups(New<MapGroupLayerState>(Layer::GridReferenceLayer)),
      zoneMapGroups(New<MapGroupLayerState>(Layer::ZoneLayer)) {}

RealmSceneSegmentManager::~RealmSceneSegmentManager() = default;

// Adds the loads to `awaitedLoads`, for which the loading screen waits.
void RealmSceneSegmentManager::Preload(const SharedLoads& awaitedLoads) {
    isActive = true;
    const auto onMapLoaded = [this, awaitedLoads](const Ref<MapRoot>& map) {
        mapRoot = map;
        // There is no cell size if the world or its map is unknown or invalid.
        if (!map || !GetCellSize())
            Logging::LogError("The city has no map that can be shown.");
        UpdateObjects(awaitedLoads);
    };
    const auto onMinimapLoaded = [this](const Ref<MinimapConfig>& config) {
        minimapConfig = config;
        tileAssetMapping = config ? config->GetSpriteAssetMapping() : Dictionary<Vector2Int, MapTileAsset>();
    };
    // Without a map name, both calls are about the current city.
    RealmMapController::Instance().GetMap({this, onMapLoaded}, /*mapName=*/{}, awaitedLoads);
    RealmMapController::Instance().GetMinimapConfig(/*mapName=*/{}, awaitedLoads, {this, onMinimapLoaded});
}

void RealmSceneSegmentManager::RenderRangeChanged(bool /*spawn*/, bool /*removeDeleted*/) {
    // `spawn` is false while the camera glides fast, so that no new objects are created. This manager ignores it,
    // because the ground must always be visible.
    UpdateObjects();
}

std::optional<Vector2Int> RealmSceneSegmentManager::GetCellSize() const {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    if (!world || !world->HasSegments() || !mapRoot)
        return std::nullopt;
    const int gridSize = mapRoot->GetMapProperties().gridSize;
    Vector2Int size{gridSize, gridSize};
    if (displayMode == RealmDisplayMode::MINIMAP) {
        // `mapSizeInTiles` is the number of columns and rows of pictures in the minimap.
        const Vector2Int pictureCount = minimapConfig ? minimapConfig->mapSizeInTiles : Vector2Int();
        size = {MapPropertiesExtensions::DivideOrZero(world->width, pictureCount.x),
                MapPropertiesExtensions::DivideOrZero(world->height, pictureCount.y)};
    }
    return size.x > 0 && size.y > 0 ? std::optional(size) : std::nullopt;
}

void RealmSceneSegmentManager::UpdateObjects(const SharedLoads& awaitedLoads) {
    const std::optional<Vector2Int> cellSize = GetCellSize();
    if (!isActive || !cellSize)
        return;
    const RealmRange visibleRange = Scene().RenderRange();
    DropOutside(visibleRange);

    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    const RealmRange mapRange{0, world->width, 0, world->height};
    const auto [width, height] = *cellSize;
    const bool isMinimap = displayMode == RealmDisplayMode::MINIMAP;
    bool isEverythingShown = true;
    for (int row = FloorDivide(visibleRange.bottom, height); row * height <= visibleRange.top; ++row) {
        for (int column = FloorDivide(visibleRange.left, width); column * width <= visibleRange.right; ++column) {
            const RealmRange cell{column * width, (column + 1) * width, row * height, (row + 1) * height};
            const Vector2Int gridCoords{column, row};
            const bool isOffMap = !cell.ExclusiveIntersects(mapRange); // Also true if the cell only touches the map.
            if (isMinimap)
                isEverythingShown &= ShowPicture(cell, gridCoords, isOffMap);
            else if (!isOffMap)
                isEverythingShown &= ShowBlock(cell, gridCoords, awaitedLoads);
        }
    }
    // Until everything is shown, the parts for the previous display mode can cover the gaps.
    if (isEverythingShown && isMinimap)
        RemovePlacedBlocks();
    else if (isEverythingShown)
        RemovePlacedPictures();
}

void RealmSceneSegmentManager::DropOutside(const RealmRange& range) {
    for (const RealmRange& cell : placedBlocks.Keys()) {
        if (!cell.Intersects(range))
            DestroyBlock(cell);
    }
    for (const RealmRange& cell : placedPictures.Keys()) {
        if (!cell.Intersects(range))
            DestroyPicture(cell);
    }
    mainMapGroups->ReleaseOutside(range);
    zoneMapGroups->ReleaseOutside(range);
}

void RealmSceneSegmentManager::RemovePlacedBlocks() {
    for (const RealmRange& cell : placedBlocks.Keys())
        DestroyBlock(cell);
}

void RealmSceneSegmentManager::RemovePlacedPictures() {
    for (const RealmRange& cell : placedPictures.Keys())
        DestroyPicture(cell);
}

bool RealmSceneSegmentManager::ShowBlock(const RealmRange& cell, Vector2Int gridCoords,
                                         const SharedLoads& awaitedLoads) {
    const auto [gridX, gridY] = gridCoords;
    const auto onLoaded = [this, awaitedLoads] { UpdateObjects(awaitedLoads); };
    // The file of a map group lists several blocks or their zones. These calls do nothing if it is already loaded or
    // loading. The loading screen waits for the loads in `awaitedLoads`.
    mainMapGroups->LoadMapGroup(*mapRoot, gridX, gridY, {this, onLoaded}, awaitedLoads);
    zoneMapGroups->LoadMapGroup(*mapRoot, gridX, gridY, {this, &RealmSceneSegmentManager::UpdateZones}, awaitedLoads);
    if (placedBlocks.Contains(cell))
        return true;
    const Ref<BespokeGridWrapper> loadedBlock = GetOrLoadBlock(gridCoords, awaitedLoads);
    if (loadedBlock)
        PlaceBlock(*loadedBlock, cell);
    return loadedBlock != nullptr;
}

Ref<BespokeGridWrapper> RealmSceneSegmentManager::GetOrLoadBlock(Vector2Int gridCoords,
                                                                 const SharedLoads& awaitedLoads) {
    const auto [gridX, gridY] = gridCoords;
    const int index = mapRoot->GetMapGroupIndexFromGridCoords(gridX, gridY);
    const Ref<MapGroupWrapper> group = mainMapGroups->GetMapGroup(index);
    if (!group)
        return nullptr;
    try {
        // Gets the address of the block's file. Throws if the file of the map group has no block for this grid cell.
        const std::string address = group->GetBespokeGridGUID(gridX, gridY);
        const Ref<BespokeGridWrapper> loadedBlock = loadedBlocks.Get(address);
        // A block is initialized when its scene template has loaded, too.
        if (loadedBlock && loadedBlock->Initialized())
            return loadedBlock;
        const bool isFirstRequest = pendingBlocks.Add(address);
        if (isFirstRequest)
            LoadBlock(address, gridCoords, awaitedLoads);
    } catch (const ArgumentOutOfRangeError&) {
        Logging::LogError("{0} {1} {2}", gridX, gridY, index);
    }
    return nullptr;
}

void RealmSceneSegmentManager::LoadBlock(const std::string& address, Vector2Int gridCoords,
                                         const SharedLoads& awaitedLoads) {
    // Loads first the file of the block, and then its scene template. Dismissing the scene empties `pendingBlocks`.
    const auto isStillNeeded = [this, address] { return pendingBlocks.Contains(address); };
    const auto onFileLoaded = [=, this](const Ref<BespokeGridWrapper>& loadedBlock) {
        // Leaves the block pending if its file or its template can't be read, so that the next move of the camera
        // doesn't request it again.
        if (!loadedBlock)
            return;
        if (!isStillNeeded())
            return loadedBlock->Release();
        const auto onTemplateLoaded = [=, this] {
            const bool hasFailed = !loadedBlock->Initialized();
            if (!isStillNeeded() || hasFailed)
                return loadedBlock->Release();
            pendingBlocks.Remove(address);
            loadedBlocks.Set(address, loadedBlock);
            UpdateObjects(awaitedLoads);
        };
        AddTo(awaitedLoads, loadedBlock->Initialize({this, onTemplateLoaded}));
    };
    const auto [gridX, gridY] = gridCoords;
    const Ref<MapGroupWrapper> group =
        mainMapGroups->GetMapGroup(mapRoot->GetMapGroupIndexFromGridCoords(gridX, gridY));
    AddTo(awaitedLoads, group->GetBespokeGrid(gridX, gridY, {this, onFileLoaded}));
}

void RealmSceneSegmentManager::PlaceBlock(const BespokeGridWrapper& loadedBlock, const RealmRange& cell) {
    const Handle<SegmentActorM3> block = Instantiate(*loadedBlock.BespokeGridTemplate(), &Node());
    block->Setup(cell);
    placedBlocks.Set(cell, block);
    Scene().LoadSegmentRealmPositions(*block);
    UpdateZone(cell, *block);
}

void RealmSceneSegmentManager::UpdateZones() {
    for (const auto& [cell, block] : placedBlocks)
        UpdateZone(cell, *block);
}

void RealmSceneSegmentManager::UpdateZone(const RealmRange& cell, const SegmentActorM3& block) const {
    const int gridSize = mapRoot->GetMapProperties().gridSize;
    const int gridX = cell.left / gridSize;
    const int gridY = cell.bottom / gridSize;
    const Ref<MapGroupWrapper> zones =
        zoneMapGroups->GetMapGroup(mapRoot->GetMapGroupIndexFromGridCoords(gridX, gridY));
    if (!zones)
        return;
    const int zone = zones->GetZone(gridX, gridY);
    for (const Handle<RealmPositionActor>& plot : block.RealmPositionActors())
        plot->SetZone(zone);
}

void RealmSceneSegmentManager::DestroyBlock(const RealmRange& cell) {
    const Handle<SegmentActorM3> block = placedBlocks.Get(cell);
    placedBlocks.Remove(cell);
    if (!block)
        return;
    Scene().UnloadSegmentRealmPositions(*block); // The scene forgets the block's plots.
    block->Node().Destroy();
}

bool RealmSceneSegmentManager::ShowPicture(const RealmRange& cell, Vector2Int gridCoords, bool isOffMap) {
    if (!placedPictures.Contains(cell))
        PlacePicture(cell, gridCoords, isOffMap);
    return !placedPictures.At(cell)->IsLoading();
}

void RealmSceneSegmentManager::PlacePicture(const RealmRange& cell, Vector2Int gridCoords, bool isOffMap) {
    const MapTileAsset* asset = isOffMap ? nullptr : tileAssetMapping.Find(gridCoords);
    std::string pictureAddress;
    if (isOffMap)
        pictureAddress = minimapConfig->offMapTileAsset;
    else if (asset)
        pictureAddress = asset->address;

    const Ref<SceneNode>& nodeTemplate = asset && asset->gridTemplate ? asset->gridTemplate : minimapTemplate;
    const Handle<MinimapGrid> picture = Instantiate(*nodeTemplate, &Node())->GetComponent<MinimapGrid>();
    picture->Setup(cell);
    placedPictures.Set(cell, picture);
    // `asset` is null outside the map, and where the map has no picture. Such a cell has no marks for buildings,
    // either.
    if (asset)
        Scene().RegisterMinimapLayerObservers(*picture);
    // When all pictures have loaded, `UpdateObjects` removes the scenery that has filled the gaps until then.
    if (!pictureAddress.empty())
        picture->LoadPicture(pictureAddress, {this, [this] { UpdateObjects(); }});
}

void RealmSceneSegmentManager::DestroyPicture(const RealmRange& cell) {
    const Handle<MinimapGrid> picture = placedPictures.Get(cell);
    placedPictures.Remove(cell);
    if (!picture)
        return;
    // The minimap's buttons no longer show and hide the marks for buildings on this picture.
    Scene().RemoveMinimapLayerObservers(*picture);
    AssetManager::ReleaseAssetsWithContext(picture);
    picture->Node().Destroy();
}

void RealmSceneSegmentManager::OnDisplayModeTransitionTrigger(RealmDisplayMode newMode, bool /*animated*/) {
    displayMode = newMode;
    UpdateObjects();
}

void RealmSceneSegmentManager::OnDidDismiss() {
    isActive = false;
    RemovePlacedBlocks();
    RemovePlacedPictures();
    mainMapGroups->ReleaseAll();
    zoneMapGroups->ReleaseAll();
    pendingBlocks.Clear();
    for (const auto& [address, loadedBlock] : std::exchange(loadedBlocks, {}))
        loadedBlock->Release();
}

bool RealmSceneSegmentManager::FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) {
    const Handle<RealmPositionActor> plot = Scene().GetRealmPositionActor(realmObject);
    if (!plot)
        return false;
    // The plot's parent node has the component on which the camera can focus.
    const Handle<SceneNode> parent = plot->Node().Parent();
    onFind(parent ? parent->GetComponent<CameraFocusTargetComponent>() : nullptr);
    return true;
}

bool RealmSceneSegmentManager::FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>& realmObject) {
    const Handle<RealmPositionActor> plot = Scene().GetRealmPositionActor(realmObject);
    if (!plot)
        return false;
    plot->ShowSiteUI(Scene().GetCameraController().cameraComponent, {plot, &RealmPositionActor::DismissSiteUI});
    return true;
}

void RealmSceneSegmentManager::Describe(Fields<RealmSceneSegmentManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>().Add("minimapTemplate",
                                                          &RealmSceneSegmentManager::minimapTemplate);
}

const Registration realmSceneSegmentManager([](TypeRegistry& types) { types.Add<RealmSceneSegmentManager>(); });

} // namespace Pellory
