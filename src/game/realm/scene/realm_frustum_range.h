#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/hash_set.h"

namespace Engine {
class Camera;
class SceneNode;
} // namespace Engine

namespace Pellory {

/// The tiles that the realm's camera really sees: a trapezoid, where its `RealmRange`s are upright rectangles.
class RealmFrustumRange {
public:
    /// Looks for the tiles anew within the box from `min` to `max`, and returns whether they changed.
    bool Cull(const Camera& camera, RealmCoordinate min, RealmCoordinate max, const SceneNode& groundTransform);

    bool Contains(RealmCoordinate coordinate) const { return Contains(coordinate.ToIndex()); }
    bool Contains(int index) const { return renderedCoordinateIndices.Contains(index); }
    int Count() const { return renderedCoordinateIndices.Count(); }
    /// Yields packed indices, for `RealmCoordinate::CoordinatesFromIndex`.
    auto begin() const { return renderedCoordinateIndices.begin(); }
    auto end() const { return renderedCoordinateIndices.end(); }

    /// `x` and `z` count tiles, and `y` is a height in the world.
    static bool IsRealmPointInViewport(const Camera& camera, float x, float y, float z);

private:
    HashSet<int> renderedCoordinateIndices;
    HashSet<int> lastRenderedCoordinateIndices;
};

} // namespace Pellory
