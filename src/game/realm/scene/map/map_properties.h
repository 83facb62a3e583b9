#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The kind of value that a map group file contains for each grid cell: the address of its block of scenery, or the
/// number of its zone.
NAMED_ENUM(Layer, NONE, GridReferenceLayer, ZoneLayer);

/// How a map is divided. Its tiles form square grid cells, and the grid cells form map groups. Grid cells and map
/// groups are numbered row by row from the bottom left.
struct MapProperties {
    /// The side of a grid cell, in tiles.
    int gridSize = 0;
    /// A map group is a rectangle of grid cells that are loaded together. This is its size, in grid cells.
    int mapGroupWidth = 0;
    int mapGroupHeight = 0;
    int horizontalMapGroupCount = 0;
    int verticalMapGroupCount = 0;
};

class MapPropertiesExtensions {
public:
    static int GetMapGroupIndexFromGridCoords(const MapProperties& properties, int segX, int segY) {
        return DivideOrZero(segX, properties.mapGroupWidth) +
               DivideOrZero(segY, properties.mapGroupHeight) * properties.horizontalMapGroupCount;
    }
    static int GetHorizontalGridsCount(const MapProperties& properties) {
        return properties.horizontalMapGroupCount * properties.mapGroupWidth;
    }
    static int GetVerticalGridsCount(const MapProperties& properties) {
        return properties.verticalMapGroupCount * properties.mapGroupHeight;
    }
    /// Returns the index of the grid cell in the whole map.
    static int ConvertGridXYToGridIndex(const MapProperties& properties, int gridX, int gridY) {
        return gridX + gridY * GetHorizontalGridsCount(properties);
    }

    /// Divides `value` by `size`. Returns 0 if `size` is 0, as in map properties that haven't been read yet.
    static constexpr int DivideOrZero(int value, int size) { return size == 0 ? 0 : value / size; }
};

} // namespace Pellory
