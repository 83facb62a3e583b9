#pragma once

#include "game/realm/records/realm_range.h"
#include "game/realm/scene/map/map_properties.h"
#include "ui/assets/text_asset_wrapper.h"

namespace Pellory {

class BespokeGridWrapper;

namespace MapTables {
struct MapGroup;
}

/// One layer of a map group, read in place from its file.
class MapGroupWrapper final : public TextAssetWrapper {
public:
    static constexpr const char* NO_GRID_REF_DATA_MSG =
        "This Map Group does not store bespoke grid reference data {0} {1}";
    static constexpr const char* NO_ZONE_DATA_MSG = "This Map Group does not store zone data {0} {1}";

    /// Throws `DataError` for a damaged file.
    MapGroupWrapper(Ref<TextAsset> textAsset, const MapProperties& mapProperties);

    /// Its right column and top row are the first of the next group.
    const RealmRange& GetRealmRange() const { return realmRange; }
    int ConvertGridXYToRelativeGridIndex(int gridX, int gridY) const;

    // These throw `ArgumentOutOfRangeError` for a cell of which the file says nothing.

    /// The address of the cell's bespoke grid.
    std::string GetBespokeGridGUID(int gridX, int gridY) const;
    int GetZone(int gridX, int gridY) const;
    /// Calls back with null when the bespoke grid cannot be read.
    Ref<AssetOperation> GetBespokeGrid(int gridX, int gridY, Completion<void(Ref<BespokeGridWrapper>)> callback) const;

private:
    /// Keeps the bytes after `Release`.
    Ref<TextAsset> file;
    const MapTables::MapGroup* mapGroup;
    MapProperties mapProperties;
    RealmRange realmRange;
};

class MapGroupExtensions {
public:
    /// Calls back with null when the file cannot be read.
    static Ref<AssetOperation> LoadMapGroupAsset(const AssetReference& mapGroupReference,
                                                 const MapProperties& mapProperties,
                                                 Completion<void(Ref<MapGroupWrapper>)> callback);
};

} // namespace Pellory
