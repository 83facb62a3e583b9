#pragma once

#include "engine/assets/asset.h"
#include "game/realm/scene/map/map_properties.h"
#include "runtime/fields_fwd.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {

class MapGroupWrapper;

/// One map: its name, and the files that say what stands where. `RealmMapController` gives an initialized one.
///
/// Whatever is asked of it answers exactly once. A file that is missing or damaged is logged and answered with null.
class MapRoot final : public Asset {
public:
    /// Reads the map's properties, after which `IsInitialized` tells whether it can be used.
    Ref<AssetOperation> Initialize(Completion<> onInitialized);
    bool IsInitialized() const { return initialized; }
    const std::string& MapName() const { return mapName; }
    const MapProperties& GetMapProperties() const { return mapProperties; }

    int GetMapGroupIndexFromGridCoords(int gridX, int gridY) const {
        return MapPropertiesExtensions::GetMapGroupIndexFromGridCoords(mapProperties, gridX, gridY);
    }
    bool InMapGroups(int gridX, int gridY) const;

    /// The map group of a grid cell, for the caller to `Release`. Throws for a cell outside the map, and
    /// `ArgumentError` for a layer that has no files.
    Ref<AssetOperation> GetMapGroup(int gridX, int gridY, Layer layer,
                                    Completion<void(Ref<MapGroupWrapper>)> callback) const;
    Ref<AssetOperation> GetMapGroupByReference(const AssetReference& mapGroupReference,
                                               Completion<void(Ref<MapGroupWrapper>)> callback) const;

    // About the building on a tile. Without one the answers are `noBuilding` and an empty text.

    static constexpr int noBuilding = -1;

    void FetchInteriorId(int x, int y, Completion<void(int)> callback) const;
    void FetchBuildingName(int x, int y, Completion<void(std::string)> callback) const;
    /// `idCallback` runs first.
    void FetchInteriorTypeAndZone(int x, int y, Completion<void(int, int)> typeZoneCallback,
                                  Completion<void(int)> idCallback = {}) const;

    static void Describe(Fields<MapRoot>& fields);

private:
    std::string mapName;
    std::string mapPropertiesReference;
    /// By map group index, one list for each layer.
    std::vector<std::string> mapGroups;
    std::vector<std::string> mapGroupLayerZones;
    MapProperties mapProperties;
    bool initialized = false;
};

} // namespace Pellory
