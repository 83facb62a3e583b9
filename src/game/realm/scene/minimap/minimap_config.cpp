/*
 * Registers the minimap's configuration assets and answers two lookups on them: the picture at a
 * column and row, and the configuration for a map's name.
 */
#include "game/realm/scene/minimap/minimap_config.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void MapTileAsset::Describe(Fields<MapTileAsset>& fields) {
    // `template` is a C++ keyword, so the member can't have the name that is registered for it.
    fields.Add("address", &MapTileAsset::address)
        .Add("index", &MapTileAsset::index)
        .Add("template", &MapTileAsset::gridTemplate);
}

void ZoneTextSegment::Describe(Fields<ZoneTextSegment>& fields) {
    fields.Add("text", &ZoneTextSegment::text).Add("segment", &ZoneTextSegment::segment);
}

void MinimapZoneLayoutConfig::Describe(Fields<MinimapZoneLayoutConfig>& fields) {
    fields.Add("zoneLabelCoordinates", &MinimapZoneLayoutConfig::zoneLabelCoordinates);
}

// Builds a new dictionary on each call. A place that no tile names has no entry, and
// `offMapTileAsset` isn't filled in for it.
Dictionary<Vector2Int, MapTileAsset> MinimapConfig::GetSpriteAssetMapping() const {
    Dictionary<Vector2Int, MapTileAsset> mapping;
    for (const MapTileAsset& tile : mapTileAssets)
        mapping.Set(tile.index, tile);
    return mapping;
}

void MinimapConfig::Describe(Fields<MinimapConfig>& fields) {
    fields.Add("mapName", &MinimapConfig::mapName)
        .Add("mapSizeInTiles", &MinimapConfig::mapSizeInTiles)
        .Add("zoneLayout", &MinimapConfig::zoneLayout)
        .Add("offMapTileAsset", &MinimapConfig::offMapTileAsset)
        .Add("mapTileAssets", &MinimapConfig::mapTileAssets);
}

Ref<MinimapConfig> MinimapConfigMapping::GetConfig(const std::string& mapName) const {
    const Ref<MinimapConfig> config = minimapConfigs.Get(mapName);
    // The check for emptiness protects the use of `begin()` below. An empty mapping therefore
    // returns null, while a name that is missing or mapped to null gets the first entry.
    const bool usesFirst = !config && !minimapConfigs.IsEmpty();
    return usesFirst ? minimapConfigs.begin()->value : config;
}

void MinimapConfigMapping::Describe(Fields<MinimapConfigMapping>& fields) {
    fields.Add("minimapConfigs", &MinimapConfigMapping::minimapConfigs);
}

// Registers the three asset types. `MapTileAsset` and `ZoneTextSegment` are plain structs inside
// them and aren't registered here.
const Registration minimapConfig([](TypeRegistry& types) {
    types.Add<MinimapConfigMapping>().Add<MinimapConfig>().Add<MinimapZoneLayoutConfig>();
});

} // namespace Pellory
