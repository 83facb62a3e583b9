/*
 * Loads the files of a map and answers which building stands on a tile. `Initialize` must have
 * read the map's properties first, because the division into grid cells and map groups depends on
 * them. Each question about a building creates its own `BuildingLookUp`, which loads the zone
 * file, the scenery file and the block of scenery one after the other. Its result comes back
 * through `FetchInteriorTypeAndZone`, on which the other two fetch functions are built.
 */
#include "game/realm/scene/map/map_root.h"

#include "engine/data/type_registry.h"
#include "game/realm/records/interior.h"
#include "game/realm/scene/map/bespoke_grid_wrapper.h"
#include "game/realm/scene/map/map_file.h"
#include "game/realm/scene/map/map_group_wrapper.h"

namespace Pellory {
namespace {

/// Finds out which building is on a tile. For this, it reads up to three files. The object exists until the look-up has
/// finished.
class BuildingLookUp final : public Object {
public:
    BuildingLookUp(Ref<const MapRoot> mapRoot, int x, int y, Completion<void(int, int)> callback)
        : mapRoot(std::move(mapRoot)), callback(std::move(callback)) {
        // Uses the member, because the parameter of the same name has been moved from. With a
        // `gridSize` of 10, tile (23, 7) is in grid cell (2, 0), and `tile` becomes (3, 7), its
        // position within that cell.
        const int size = this->mapRoot->GetMapProperties().gridSize;
        gridX = MapPropertiesExtensions::DivideOrZero(x, size);
        gridY = MapPropertiesExtensions::DivideOrZero(y, size);
        tile = {x - gridX * size, y - gridY * size};
    }

    void Run() {
        // `GetMapGroup` requires a cell inside the map, so other cells are answered here without
        // loading anything.
        if (!mapRoot->InMapGroups(gridX, gridY))
            return Finish();
        mapRoot->GetMapGroup(gridX, gridY, Layer::ZoneLayer, {this, &BuildingLookUp::OnZonesLoaded});
    }

private:
    void OnZonesLoaded(Ref<MapGroupWrapper> group) {
        ReadAndRelease(group, [&] { zone = group->GetZone(gridX, gridY); });
        // Without a zone, `ReadAndRelease` has already reported the result, so the scenery isn't
        // loaded.
        if (isOver)
            return;
        mapRoot->GetMapGroup(gridX, gridY, Layer::GridReferenceLayer, {this, &BuildingLookUp::OnSceneryLoaded});
    }

    void OnSceneryLoaded(Ref<MapGroupWrapper> group) {
        // The group can be released as soon as `GetBespokeGrid` returns, because the address of
        // the block has been read by then.
        ReadAndRelease(group, [&] { group->GetBespokeGrid(gridX, gridY, {this, &BuildingLookUp::OnBlockLoaded}); });
    }

    void OnBlockLoaded(Ref<BespokeGridWrapper> grid) {
        // A tile that isn't in the block's map yields `noBuilding`, which is a normal result and
        // isn't logged.
        ReadAndRelease(grid, [&] { interiorType = grid->RelativeCoordsMap().Get(tile, MapRoot::noBuilding); });
        Finish();
    }

    /// Runs `read`, which reads from `file`, and then releases the file. If the file is missing or has no data about
    /// the grid cell, reports that there is no building on the tile.
    template <class Wrapper, class Read>
    void ReadAndRelease(const Ref<Wrapper>& file, Read read) {
        if (!file)
            return Finish();
        try {
            read();
        } catch (const ArgumentOutOfRangeError& error) {
            Logging::LogError(error.what());
            Finish();
        }
        // Also reached after an error, so that a file that was loaded is released in both cases.
        file->Release();
    }

    // Can be called twice: if the block is missing, `ReadAndRelease` calls it, and then
    // `OnBlockLoaded` does. `isOver` ensures that the callback runs once.
    void Finish() {
        if (isOver)
            return;
        isOver = true;
        // The zone may have been read even though the tile has no building. It is replaced, so
        // that `noBuilding` comes with `noZone`.
        callback(interiorType, interiorType == MapRoot::noBuilding ? MapRoot::noZone : zone);
    }

    Ref<const MapRoot> mapRoot;
    Completion<void(int, int)> callback;
    int gridX;
    int gridY;
    RealmCoordinate tile;
    int zone = 0;
    int interiorType = MapRoot::noBuilding;
    bool isOver = false;
};

} // namespace

Ref<AssetOperation> MapRoot::Initialize(Completion<> onInitialized) {
    // If reading fails, this stays false, even if an earlier call succeeded. `mapProperties` then
    // keeps its previous values.
    initialized = false;
    const auto onFileLoaded = [this, onInitialized](Ref<TextAsset> file) {
        try {
            if (file) {
                const auto& table = ReadMapFile<MapTables::MapProperties>(*file);
                mapProperties = {table.GridSize(), table.MapGroupWidth(), table.MapGroupHeight(),
                                 table.HorizontalMapGroupCount(), table.VerticalMapGroupCount()};
                initialized = true;
            }
        } catch (const DataError& error) {
            Logging::LogError("The map " + mapName + " cannot be read: " + error.what());
        }
        // The numbers have been copied into `mapProperties`, so the file is no longer needed.
        AssetManager::Release(file);
        onInitialized();
    };
    return AssetManager::LoadAsset<TextAsset>(AssetReference{mapPropertiesReference}, {this, onFileLoaded});
}

// With groups of 4 by 4 cells and 3 groups in a row, cell (9, 5) is in group 2 + 1 * 3 = 5, so
// `mapGroups` needs at least 6 entries.
bool MapRoot::InMapGroups(int gridX, int gridY) const {
    const int index = GetMapGroupIndexFromGridCoords(gridX, gridY);
    return 0 <= index && index < std::ssize(mapGroups);
}

Ref<AssetOperation> MapRoot::GetMapGroup(int gridX, int gridY, Layer layer,
                                         Completion<void(Ref<MapGroupWrapper>)> callback) const {
    // Without this check, `Layer::NONE` would be treated as scenery below.
    if (layer != Layer::ZoneLayer && layer != Layer::GridReferenceLayer)
        throw ArgumentError("Layer " + EnumName(layer) + " is not supported");
    const auto& groups = layer == Layer::ZoneLayer ? mapGroupLayerZones : mapGroups;
    // Both lists use the same index, so their entries must be in the same order. `at` throws if
    // the index is outside the list.
    return GetMapGroupByReference({groups.at(GetMapGroupIndexFromGridCoords(gridX, gridY))}, std::move(callback));
}

Ref<AssetOperation> MapRoot::GetMapGroupByReference(const AssetReference& mapGroupReference,
                                                    Completion<void(Ref<MapGroupWrapper>)> callback) const {
    return MapGroupExtensions::LoadMapGroupAsset(mapGroupReference, mapProperties, std::move(callback));
}

void MapRoot::FetchInteriorId(int x, int y, Completion<void(int)> callback) const {
    FetchInteriorTypeAndZone(x, y, /*onTypeAndZone=*/{}, std::move(callback));
}

void MapRoot::FetchBuildingName(int x, int y, Completion<void(std::string)> callback) const {
    FetchInteriorTypeAndZone(x, y, [callback](int interiorType, int zone) {
        callback(interiorType == noBuilding ? "" : InteriorMappingUtils::GetMultiSiteName(interiorType, zone));
    });
}

void MapRoot::FetchInteriorTypeAndZone(int x, int y, Completion<void(int, int)> onTypeAndZone,
                                       Completion<void(int)> onInteriorId) const {
    // Copies both callbacks, because the look-up can finish after this function has returned.
    const auto onFinished = [=](int interiorType, int zone) {
        // `GetMultiSiteId` returns the id of the interior, which depends on this type and zone.
        if (onInteriorId)
            onInteriorId(interiorType == noBuilding ? noBuilding
                                                    : InteriorMappingUtils::GetMultiSiteId(interiorType, zone));
        onTypeAndZone(interiorType, zone);
    };
    // The look-up holds a reference to this map while its files load.
    New<BuildingLookUp>(this, x, y, onFinished)->Run();
}

void MapRoot::Describe(Fields<MapRoot>& fields) {
    fields.Add("mapName", &MapRoot::mapName)
        .Add("mapProperties", &MapRoot::mapPropertiesReference)
        .Add("mapGroups", &MapRoot::mapGroups)
        .Add("mapGroupLayerZones", &MapRoot::mapGroupLayerZones);
}

const Registration mapRoot([](TypeRegistry& types) { types.Add<MapRoot>(); });

} // namespace Pellory
