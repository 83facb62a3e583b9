#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/hash_set.h"

namespace Engine {
class Camera;
class SceneNode;
} // namespace Engine

namespace Pellory {

/// Roughly the tiles that the realm's camera sees. In the tilted view, they form a trapezoid, whereas a `RealmRange` is
/// a rectangle.
class RealmFrustumRange {
public:
    /// Finds the visible tiles in the rectangle from `min` to `max`, and returns whether they have changed.
    bool Cull(const Camera& camera, RealmCoordinate min, RealmCoordinate max, const SceneNode& groundTransform);

    bool Contains(RealmCoordinate coordinate) const { return Contains(coordinate.ToIndex()); }
    bool Contains(int index) const { return renderedCoordinateIndices.Contains(index); }
    int Count() const { return renderedCoordinateIndices.Count(); }
    /// Iterates over the indices of the tiles. `RealmCoordinate::CoordinatesFromIndex` converts them to coordinates.
    auto begin() const { return renderedCoordinateIndices.begin(); }
    auto end() const { return renderedCoordinateIndices.end(); }

    /// `x` and `z` are in tiles, and `y` is a height in world units.
    static bool IsRealmPointInViewport(const Camera& camera, float x, float y, float z);

private:
    HashSet<int> renderedCoordinateIndices;
    HashSet<int> lastRenderedCoordinateIndices;
};

} // namespace Pellory
