#include "game/realm/scene/realm_frustum_range.h"

#include "engine/camera/camera.h"
#include "game/realm/model/realm_utility.h"

namespace Pellory {
namespace {

/// Finds the visible columns of each row of tiles, from the top row down. The search in a row starts from the result of
/// the row above, because the two differ only a little.
class RowScan {
public:
    RowScan(const Camera& camera, RealmCoordinate min, RealmCoordinate max, float groundHeight)
        : camera(camera), min(min), max(max), groundHeight(groundHeight), left(min.x), right(max.x) {}

    /// Finds the first and the last tile that the camera sees in the top row of tiles. Returns false if it sees fewer
    /// than two tiles there. The row then counts as invisible.
    bool FindTopRow() {
        while (left <= max.x && !SeesRightEdge(left, max.y))
            ++left;
        while (right >= left && !SeesLeftEdge(right, max.y))
            --right;
        if (right - left >= 1)
            return true;
        left = min.x;
        right = max.x;
        return false;
    }

    /// Finds the first and the last visible tile in any other row. The search begins at the result of the rows above.
    bool FindRow(int y) {
        int first = left;
        if (SeesRightEdge(left, y)) {
            while (first >= min.x && SeesRightEdge(first - 1, y))
                --first;
        } else {
            while (first <= max.x && !SeesRightEdge(first, y))
                ++first;
        }
        int last = right;
        if (SeesLeftEdge(right, y)) {
            while (last <= max.x && SeesLeftEdge(last + 1, y))
                ++last;
        } else {
            while (last >= first && !SeesLeftEdge(last, y))
                --last;
        }
        if (last - first < 1)
            return false;
        left = first;
        right = last;
        return true;
    }

    int Left() const { return left; }
    int Right() const { return right; }

private:
    bool SeesLeftEdge(int x, int y) const { return SeesCorner(x, y); }
    bool SeesRightEdge(int x, int y) const { return SeesCorner(x + 1, y); }
    bool SeesCorner(int x, int y) const {
        return RealmFrustumRange::IsRealmPointInViewport(camera, static_cast<float>(x), groundHeight,
                                                         static_cast<float>(y));
    }

    const Camera& camera;
    RealmCoordinate min;
    RealmCoordinate max;
    float groundHeight;
    int left;
    int right;
};

} // namespace

bool RealmFrustumRange::Cull(const Camera& camera, RealmCoordinate min, RealmCoordinate max,
                             const SceneNode& groundTransform) {
    lastRenderedCoordinateIndices = std::exchange(renderedCoordinateIndices, {});
    const bool isRangeEmpty = max.y < min.y; // The camera controller never passes such a range.
    if (isRangeEmpty)
        return false;

    bool hasNewTile = false;
    RowScan scan(camera, min, max, groundTransform.Position().y);
    for (int y = max.y; y >= min.y; --y) {
        // Each search begins at the result of the rows above. The top row has none.
        const bool isRowVisible = y == max.y ? scan.FindTopRow() : scan.FindRow(y);
        if (!isRowVisible)
            continue;
        for (int x = scan.Left(); x <= scan.Right(); ++x) {
            const int index = RealmCoordinate::IndexFromCoordinates(x, y);
            renderedCoordinateIndices.Add(index);
            hasNewTile |= !lastRenderedCoordinateIndices.Contains(index);
        }
    }
    return hasNewTile || renderedCoordinateIndices.Count() != lastRenderedCoordinateIndices.Count();
}

bool RealmFrustumRange::IsRealmPointInViewport(const Camera& camera, float x, float y, float z) {
    constexpr float tile = RealmUtility::TILE_SIZE;
    const Vector3 point = camera.WorldToViewportPoint({x * tile, y, z * tile});
    return point.z > 0 && 0 <= point.x && point.x <= 1 && 0 <= point.y && point.y <= 1;
}

} // namespace Pellory
