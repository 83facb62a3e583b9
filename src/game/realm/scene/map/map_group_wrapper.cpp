/*
 * Finds what a map group file stores for a grid cell, without copying the layer. The constructor
 * locates the root object and works out the tile range. The getters then share one path: they turn
 * the cell into an index, take the layer as the type they need, and let `EntryOf` fetch the entry.
 */
#include "game/realm/scene/map/map_group_wrapper.h"

#include "game/realm/scene/map/bespoke_grid_wrapper.h"
#include "game/realm/scene/map/map_file.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

/// Returns the entry of a layer for one grid cell. Throws `ArgumentOutOfRangeError` if there is none.
template <class Entries>
auto EntryOf(const Entries* entries, int index, const char* message, int gridX, int gridY) {
    // `entries` is null if the file contains the other kind of layer, so asking a zone file for
    // scenery ends here.
    if (!entries || index < 0 || index >= static_cast<int>(entries->size()))
        throw ArgumentOutOfRangeError(Format(message, gridX, gridY));
    return entries->Get(index);
}

} // namespace

// `mapGroup` points into the file, so `fileBehindMapGroup` keeps the file in memory, even after `Release`.
MapGroupWrapper::MapGroupWrapper(Ref<TextAsset> textAsset, const MapProperties& mapProperties)
    : TextAssetWrapper(std::move(textAsset)), fileBehindMapGroup(this->textAsset),
      mapGroup(&ReadMapFile<MapTables::MapGroup>(*fileBehindMapGroup)), mapProperties(mapProperties) {
    // The file gives the position in grid cells, and `realmRange` is in tiles.
    const int tilesPerCell = mapProperties.gridSize;
    // With `gridSize` 10, `GridMinX` 2 and a width of 4, `right` is 6, and the range runs from 20
    // to 60.
    const int left = mapGroup->GridMinX(), bottom = mapGroup->GridMinY();
    const int right = left + mapProperties.mapGroupWidth, top = bottom + mapProperties.mapGroupHeight;
    realmRange = {left * tilesPerCell, right * tilesPerCell, bottom * tilesPerCell, top * tilesPerCell};
}

// In a group that is 4 cells wide and begins at (8, 4), cell (10, 5) has the index 2 + 4 * 1 = 6.
// `gridX` must be within the group's columns, because a larger one gives an index in the next row.
int MapGroupWrapper::ConvertGridXYToRelativeGridIndex(int gridX, int gridY) const {
    return gridX - mapGroup->GridMinX() + mapProperties.mapGroupWidth * (gridY - mapGroup->GridMinY());
}

std::string MapGroupWrapper::GetBespokeGridGUID(int gridX, int gridY) const {
    const auto* layer = mapGroup->LayerData_as_GridReferenceLayer();
    return EntryOf(layer ? layer->BespokeGrids() : nullptr, ConvertGridXYToRelativeGridIndex(gridX, gridY),
                   NO_GRID_REF_DATA_MSG, gridX, gridY)
        ->str();
}

int MapGroupWrapper::GetZone(int gridX, int gridY) const {
    const auto* layer = mapGroup->LayerData_as_ZoneLayer();
    return EntryOf(layer ? layer->ZoneId() : nullptr, ConvertGridXYToRelativeGridIndex(gridX, gridY), NO_ZONE_DATA_MSG,
                   gridX, gridY);
}

// The address is looked up first. If that throws, nothing is loaded and `callback` doesn't run.
Ref<AssetOperation> MapGroupWrapper::GetBespokeGrid(int gridX, int gridY,
                                                    Completion<void(Ref<BespokeGridWrapper>)> callback) const {
    return BespokeGridExtensions::LoadBespokeGridAsset(GetBespokeGridGUID(gridX, gridY), std::move(callback));
}

Ref<AssetOperation> MapGroupExtensions::LoadMapGroupAsset(const AssetReference& mapGroupReference,
                                                          const MapProperties& mapProperties,
                                                          Completion<void(Ref<MapGroupWrapper>)> callback) {
    // The lambda has its own copy of `mapProperties`, as loading can finish after the caller's
    // object is gone.
    return AssetManager::LoadAsset<TextAsset>(
        mapGroupReference, [=](Ref<TextAsset> asset) { callback(WrapMapFile<MapGroupWrapper>(asset, mapProperties)); });
}

} // namespace Pellory
