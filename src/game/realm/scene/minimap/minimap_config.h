#pragma once

#include "engine/assets/asset.h"
#include "engine/math/vector.h"
#include "engine/scene/scene_node.h"
#include "foundation/localization/localized_string.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// One of the pictures that together form the minimap.
struct MapTileAsset {
    std::string address;
    /// The picture's column and row in the minimap, from the bottom left.
    Vector2Int index;
    /// The template of the node that shows this tile's picture. The node must have a `MinimapGrid` component. If the
    /// template is null, a standard template is used.
    Ref<SceneNode> gridTemplate;

    static void Describe(Fields<MapTileAsset>& fields);
};

/// A zone's name on the minimap.
struct ZoneTextSegment {
    LocalizedString text;
    /// The position in the city at which the minimap shows the zone's name. In grid cells from the bottom left.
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
    /// How many columns and rows of pictures the minimap has.
    Vector2Int mapSizeInTiles;
    Ref<MinimapZoneLayoutConfig> zoneLayout;
    /// The picture that is shown outside the city.
    std::string offMapTileAsset;
    std::vector<MapTileAsset> mapTileAssets;

    /// Maps each column and row to the picture there. If two pictures have the same place, the later one is used.
    Dictionary<Vector2Int, MapTileAsset> GetSpriteAssetMapping() const;

    static void Describe(Fields<MinimapConfig>& fields);
};

struct MinimapConfigMapping final : Asset {
    /// The keys are the names of the maps.
    Dictionary<std::string, Ref<MinimapConfig>> minimapConfigs;

    /// Returns the minimap of this map, or the first minimap if this map has none.
    Ref<MinimapConfig> GetConfig(const std::string& mapName) const;

    static void Describe(Fields<MinimapConfigMapping>& fields);
};

} // namespace Pellory
