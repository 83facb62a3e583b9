#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// What a map group file says of its grid cells.
NAMED_ENUM(Layer, NONE, GridReferenceLayer, ZoneLayer);

/// How a map is cut up: its tiles into square grid cells, and these into map groups, row by row from the bottom left.
struct MapProperties {
    /// In tiles.
    int gridSize = 0;
    /// In grid cells.
    int mapGroupWidth = 0;
    int mapGroupHeight = 0;
    int horizontalMapGroupCount = 0;
    int verticalMapGroupCount = 0;
};

class MapPropertiesExtensions {
public:
    static int GetMapGroupIndexFromGridCoords(const MapProperties& properties, int segX, int segY) {
        return Divide(segX, properties.mapGroupWidth) +
               Divide(segY, properties.mapGroupHeight) * properties.horizontalMapGroupCount;
    }
    static int GetHorizontalGridsCount(const MapProperties& properties) {
        return properties.horizontalMapGroupCount * properties.mapGroupWidth;
    }
    static int GetVerticalGridsCount(const MapProperties& properties) {
        return properties.verticalMapGroupCount * properties.mapGroupHeight;
    }
    /// In the whole map.
    static int ConvertGridXYToGridIndex(const MapProperties& properties, int gridX, int gridY) {
        return gridX + gridY * GetHorizontalGridsCount(properties);
    }

    /// 0 when the size is not known.
    static constexpr int Divide(int value, int size) { return size == 0 ? 0 : value / size; }
};

} // namespace Pellory
