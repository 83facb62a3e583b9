#pragma once

#include "game/realm/scene/minimap/interior_type_category.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// A zone's name on the minimap, and its position in tiles.
struct MapLabel {
    std::string text;
    float x = 0;
    float y = 0;

    static void Describe(Fields<MapLabel>& fields);
};

/// The source of a map, read from `data/maps/city.json`, which is written by hand.
struct MapSource {
    std::string name;
    /// The number of tiles along the side of a block. In the city, blocks and the server's segments are the same
    /// squares.
    int blockSize = 0;
    /// The map's files contain square groups of blocks. This is the number of blocks along the side of such a group.
    int groupSize = 0;
    /// The zone of each block. The first list contains the northernmost blocks.
    std::vector<std::vector<int>> zones;
    std::vector<MapLabel> labels;
    /// The categories of the buildings' interior types, beginning with type 1.
    std::vector<InteriorTypeCategory> categories;
    /// Contains one character for each tile. The first text contains the northernmost tiles. "o" is a plot, and a digit
    /// is a plot with a building of this interior type. `CityPalette` defines how each character looks in the city.
    std::vector<std::string> tiles;

    static void Describe(Fields<MapSource>& fields);
};

/// Converts a `MapSource` into the files that the game and the local server need.
class CityMapWriter {
public:
    static constexpr const char* sourceFile = "maps/city.json";

    /// Returns the contents of the files that make up the map. The keys are their paths in `data/`. Throws `DataError`
    /// if the map isn't a square, if its side isn't a multiple of the side of a map group, or if `zones` has the wrong
    /// length.
    static Dictionary<std::string, std::string> Write(const MapSource& source);
};

} // namespace Pellory
