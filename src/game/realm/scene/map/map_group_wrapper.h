#pragma once

#include "game/realm/records/realm_range.h"
#include "game/realm/scene/map/map_properties.h"
#include "ui/assets/text_asset_wrapper.h"

namespace Pellory {

class BespokeGridWrapper;

namespace MapTables {
struct MapGroup;
}

/// Reads one layer of a map group from its file, without copying the data. `MapProperties` explains what a map group
/// is.
class MapGroupWrapper final : public TextAssetWrapper {
public:
    static constexpr const char* NO_GRID_REF_DATA_MSG =
        "This Map Group does not store bespoke grid reference data {0} {1}";
    static constexpr const char* NO_ZONE_DATA_MSG = "This Map Group does not store zone data {0} {1}";

    /// Throws `DataError` if the file is damaged.
    MapGroupWrapper(Ref<TextAsset> textAsset, const MapProperties& mapProperties);

    /// The range of the group's tiles. At its right and top edges, it also includes the first tiles of the next groups.
    const RealmRange& GetRealmRange() const { return realmRange; }
    int ConvertGridXYToRelativeGridIndex(int gridX, int gridY) const;

    // The next three functions throw `ArgumentOutOfRangeError` if the file has no data about the grid cell.

    /// Returns the address of the bespoke grid file, which describes the scenery in this grid cell.
    std::string GetBespokeGridGUID(int gridX, int gridY) const;
    int GetZone(int gridX, int gridY) const;
    /// Loads the bespoke grid file, which describes the scenery in this grid cell. Passes null to `callback` if the
    /// file can't be read.
    Ref<AssetOperation> GetBespokeGrid(int gridX, int gridY, Completion<void(Ref<BespokeGridWrapper>)> callback) const;

private:
    /// `mapGroup` points into the content of this file, so this reference keeps the content in memory, even after
    /// `Release`.
    Ref<TextAsset> fileBehindMapGroup;
    const MapTables::MapGroup* mapGroup;
    MapProperties mapProperties;
    RealmRange realmRange;
};

class MapGroupExtensions {
public:
    /// Loads a map group file. Passes null to `callback` if the file can't be read.
    static Ref<AssetOperation> LoadMapGroupAsset(const AssetReference& mapGroupReference,
                                                 const MapProperties& mapProperties,
                                                 Completion<void(Ref<MapGroupWrapper>)> callback);
};

} // namespace Pellory
