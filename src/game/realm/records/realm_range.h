#pragma once

#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// A rectangle of tiles, edges included.
struct RealmRange {
    int left = 0;
    int right = 0;
    int bottom = 0;
    int top = 0;

    /// Contains nothing.
    static constexpr RealmRange Invalid() { return {-1, -2, -1, -2}; }

    constexpr bool IsValid() const { return right >= left && top >= bottom; }
    constexpr bool Contains(int x, int y) const { return left <= x && x <= right && bottom <= y && y <= top; }

    constexpr RealmCoordinate BottomLeft() const { return {left, bottom}; }
    constexpr RealmCoordinate BottomRight() const { return {right, bottom}; }
    constexpr RealmCoordinate TopLeft() const { return {left, top}; }
    constexpr RealmCoordinate TopRight() const { return {right, top}; }

    /// One less than the number of tiles across.
    constexpr float Width() const { return static_cast<float>(right - left); }
    constexpr float Height() const { return static_cast<float>(top - bottom); }
    /// The number of tiles.
    int Count() const;

    /// Whether the two share a tile.
    bool Intersects(const RealmRange& other) const;
    /// Ranges that only touch along an edge or at a corner do not.
    bool ExclusiveIntersects(const RealmRange& other) const;

    /// Cuts this range down to the bounds.
    void Bound(int minX, int maxX, int minY, int maxY) { *this = Intersect(*this, {minX, maxX, minY, maxY}); }

    /// The smallest range that holds both.
    static RealmRange Union(const RealmRange& a, const RealmRange& b);
    /// Not valid when the two are apart.
    static RealmRange Intersect(const RealmRange& a, const RealmRange& b);
    static RealmRange Shift(const RealmRange& range, int x, int y);
    /// Grown by a margin on each side.
    static RealmRange Extend(const RealmRange& range, int left, int right, int bottom, int top);

    constexpr bool operator==(const RealmRange&) const = default;
    int32_t GetHashCode() const;
    std::string ToString() const;
};

class RealmMath {
public:
    /// Whether the segments from `m1` to `m2` and from `n1` to `n2` meet. Parallel ones never do.
    static bool Intersect(RealmCoordinate m1, RealmCoordinate m2, RealmCoordinate n1, RealmCoordinate n2);
    /// Whether the segment from `m1` to `m2` touches the range.
    static bool Intersect(RealmCoordinate m1, RealmCoordinate m2, const RealmRange& range);
};

} // namespace Pellory
