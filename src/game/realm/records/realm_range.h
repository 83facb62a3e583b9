#pragma once

#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// A rectangle of tiles. The tiles at `left`, `right`, `bottom` and `top` belong to it.
struct RealmRange {
    int left = 0;
    int right = 0;
    int bottom = 0;
    int top = 0;

    /// Returns a range that contains no tiles.
    static constexpr RealmRange Invalid() { return {-1, -2, -1, -2}; }

    constexpr bool IsValid() const { return right >= left && top >= bottom; }
    constexpr bool Contains(int x, int y) const { return left <= x && x <= right && bottom <= y && y <= top; }

    constexpr RealmCoordinate BottomLeft() const { return {left, bottom}; }
    constexpr RealmCoordinate BottomRight() const { return {right, bottom}; }
    constexpr RealmCoordinate TopLeft() const { return {left, top}; }
    constexpr RealmCoordinate TopRight() const { return {right, top}; }

    /// Returns the number of columns minus one.
    constexpr float Width() const { return static_cast<float>(right - left); }
    constexpr float Height() const { return static_cast<float>(top - bottom); }
    /// Returns the number of tiles in the range, which must be valid.
    int Count() const;

    /// Whether both ranges have a tile in common.
    bool Intersects(const RealmRange& other) const;
    /// Like `Intersects`, but false if the ranges only have tiles at their edges in common.
    bool ExclusiveIntersects(const RealmRange& other) const;

    /// Reduces this range to the part that lies within the bounds.
    void Bound(int minX, int maxX, int minY, int maxY) { *this = Intersect(*this, {minX, maxX, minY, maxY}); }

    /// Returns the smallest range that contains both ranges.
    static RealmRange Union(const RealmRange& a, const RealmRange& b);
    /// Returns the tiles that both ranges have in common. If there are none, the result isn't valid.
    static RealmRange Intersect(const RealmRange& a, const RealmRange& b);
    static RealmRange Shift(const RealmRange& range, int x, int y);
    /// Returns the range with an additional margin on each side.
    static RealmRange Extend(const RealmRange& range, int left, int right, int bottom, int top);

    constexpr bool operator==(const RealmRange&) const = default;
    int32_t GetHashCode() const;
    std::string ToString() const;
};

class RealmMath {
public:
    /// Whether the line segments from `m1` to `m2` and from `n1` to `n2` meet. Always false for parallel segments.
    static bool Intersect(RealmCoordinate m1, RealmCoordinate m2, RealmCoordinate n1, RealmCoordinate n2);
    /// Whether the line segment from `m1` to `m2` touches the range. Only reliable if the range has several rows and
    /// columns.
    static bool Intersect(RealmCoordinate m1, RealmCoordinate m2, const RealmRange& range);
};

} // namespace Pellory
