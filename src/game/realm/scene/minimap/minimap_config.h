#pragma once

#include "engine/assets/asset.h"
#include "engine/math/vector.h"
#include "engine/scene/scene_node.h"
#include "foundation/localization/localized_string.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// One picture of the minimap.
struct MapTileAsset {
    /// Of the picture.
    std::string address;
    /// Its column and row in the minimap.
    Vector2Int index;
    /// With a `MinimapGrid` at its root.
    Ref<SceneNode> gridTemplate;

    static void Describe(Fields<MapTileAsset>& fields);
};

/// A zone's name on the minimap.
struct ZoneTextSegment {
    LocalizedString text;
    /// Its place, counted in the map's grid cells from its bottom left.
    Vector2 segment;

    static void Describe(Fields<ZoneTextSegment>& fields);
};

struct MinimapZoneLayoutConfig final : Asset {
    std::vector<ZoneTextSegment> zoneLabelCoordinates;

    static void Describe(Fields<MinimapZoneLayoutConfig>& fields);
};

/// The minimap of one map.
struct MinimapConfig final : Asset {
    std::string mapName;
    /// The number of pictures across the world and up it.
    Vector2Int mapSizeInTiles;
    Ref<MinimapZoneLayoutConfig> zoneLayout;
    /// The picture that lies beyond the map's edges.
    std::string offMapTileAsset;
    std::vector<MapTileAsset> mapTileAssets;

    /// By column and row. Of two for one place, the later counts.
    Dictionary<Vector2Int, MapTileAsset> GetSpriteAssetMapping() const;

    static void Describe(Fields<MinimapConfig>& fields);
};

struct MinimapConfigMapping final : Asset {
    /// By map name.
    Dictionary<std::string, Ref<MinimapConfig>> minimapConfigs;

    /// As with the maps themselves, the first stands in for one that is not there.
    Ref<MinimapConfig> GetConfig(const std::string& mapName) const;

    static void Describe(Fields<MinimapConfigMapping>& fields);
};

} // namespace Pellory
