#pragma once

#include "engine/assets/asset.h"
#include "game/realm/scene/map/map_properties.h"
#include "runtime/fields_fwd.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {

class MapGroupWrapper;

/// A map: its name, and the addresses of its files. Get it from `RealmMapController`, which initializes it.
///
/// Each function calls its callback exactly once. If a file is missing or damaged, the callback receives null, or the
/// values for a tile without a building.
class MapRoot final : public Asset {
public:
    /// Reads the map's properties. Afterwards, `IsInitialized` tells whether the map can be used.
    Ref<AssetOperation> Initialize(Completion<> onInitialized);
    bool IsInitialized() const { return initialized; }
    const std::string& MapName() const { return mapName; }
    const MapProperties& GetMapProperties() const { return mapProperties; }

    int GetMapGroupIndexFromGridCoords(int gridX, int gridY) const {
        return MapPropertiesExtensions::GetMapGroupIndexFromGridCoords(mapProperties, gridX, gridY);
    }
    bool InMapGroups(int gridX, int gridY) const;

    /// Each file of the map contains one layer of a map group, which is a rectangle of grid cells. Loads the file that
    /// contains this cell. The cell must be inside the map. The caller must later call `Release` on the result. Throws
    /// `ArgumentError` for `Layer::NONE`.
    Ref<AssetOperation> GetMapGroup(int gridX, int gridY, Layer layer,
                                    Completion<void(Ref<MapGroupWrapper>)> callback) const;
    Ref<AssetOperation> GetMapGroupByReference(const AssetReference& mapGroupReference,
                                               Completion<void(Ref<MapGroupWrapper>)> callback) const;

    // The next functions are about the building on a tile. If there is none, the callbacks receive `noBuilding`,
    // `noZone` or an empty text.

    static constexpr int noBuilding = -1;
    static constexpr int noZone = -1;

    void FetchInteriorId(int x, int y, Completion<void(int)> callback) const;
    void FetchBuildingName(int x, int y, Completion<void(std::string)> callback) const;
    /// Passes the building's interior id to `onInteriorId`, and then its interior type and its zone to `onTypeAndZone`.
    void FetchInteriorTypeAndZone(int x, int y, Completion<void(int, int)> onTypeAndZone,
                                  Completion<void(int)> onInteriorId = {}) const;

    static void Describe(Fields<MapRoot>& fields);

private:
    std::string mapName;
    std::string mapPropertiesReference;
    /// The addresses of the map group files, sorted by the index of the map group. `mapGroups` has the files with the
    /// scenery, and `mapGroupLayerZones` those with the zones.
    std::vector<std::string> mapGroups;
    std::vector<std::string> mapGroupLayerZones;
    MapProperties mapProperties;
    bool initialized = false;
};

} // namespace Pellory
