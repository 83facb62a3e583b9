#pragma once

#include "game/realm/scene/minimap/interior_type_category.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// A zone's name on the minimap, and its place in tiles.
struct MapLabel {
    std::string text;
    float x = 0;
    float y = 0;

    static void Describe(Fields<MapLabel>& fields);
};

/// A map as it is drawn by hand: `data/maps/city.json`.
struct MapSource {
    std::string name;
    /// The tiles along the side of a block, which is one of the world's segments.
    int blockSize = 0;
    /// The blocks along the side of a map group.
    int groupSize = 0;
    /// One number for each block, from the north.
    std::vector<std::vector<int>> zones;
    std::vector<MapLabel> labels;
    /// Of the buildings, by their types of interior from 1 on.
    std::vector<InteriorTypeCategory> categories;
    /// Rows of signs, from the north. `CityPalette` says how they look. An "o" is a plot, and a digit one that has a
    /// building with that type of interior.
    std::vector<std::string> tiles;

    static void Describe(Fields<MapSource>& fields);
};

/// Makes all that the game and the local server need to know of a map from its source.
class CityMapWriter {
public:
    static constexpr const char* sourceFile = "maps/city.json";

    /// The contents of the files, by their paths in `data/`. Throws `DataError` when the source is not of one piece.
    static Dictionary<std::string, std::string> Write(const MapSource& source);
};

} // namespace Pellory
