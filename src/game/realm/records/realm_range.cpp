#include "game/realm/records/realm_range.h"

#include "runtime/format.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {
namespace {

Vector2 VectorBetween(RealmCoordinate from, RealmCoordinate to) {
    return RealmCoordinate{WrappingSubtract(to.x, from.x), WrappingSubtract(to.y, from.y)}.GetQuadTreePosition();
}

} // namespace

int RealmRange::Count() const {
    return WrappingMultiply(right - left + 1, top - bottom + 1);
}

bool RealmRange::Intersects(const RealmRange& other) const {
    return other.left <= right && left <= other.right && bottom <= other.top && other.bottom <= top;
}

bool RealmRange::ExclusiveIntersects(const RealmRange& other) const {
    return other.left < right && left < other.right && bottom < other.top && other.bottom < top;
}

RealmRange RealmRange::Union(const RealmRange& a, const RealmRange& b) {
    return {std::min(a.left, b.left), std::max(a.right, b.right), std::min(a.bottom, b.bottom), std::max(a.top, b.top)};
}

RealmRange RealmRange::Intersect(const RealmRange& a, const RealmRange& b) {
    return {std::max(a.left, b.left), std::min(a.right, b.right), std::max(a.bottom, b.bottom), std::min(a.top, b.top)};
}

RealmRange RealmRange::Shift(const RealmRange& range, int x, int y) {
    return {range.left + x, range.right + x, range.bottom + y, range.top + y};
}

RealmRange RealmRange::Extend(const RealmRange& range, int left, int right, int bottom, int top) {
    return {range.left - left, range.right + right, range.bottom - bottom, range.top + top};
}

int32_t RealmRange::GetHashCode() const {
    int32_t hash = 17;
    for (const int edge : {left, right, top, bottom})
        hash = WrappingAdd(WrappingMultiply(hash, 23), edge);
    return hash;
}

std::string RealmRange::ToString() const {
    return Format("[RealmRange: ({0}, {1}) - ({2}, {3})] [{4} x {5}]", left, bottom, right, top, right - left,
                  top - bottom);
}

bool RealmMath::Intersect(RealmCoordinate m1, RealmCoordinate m2, RealmCoordinate n1, RealmCoordinate n2) {
    // The lines cross where `m1 + positionOnM * alongM` equals `n1 - positionOnN * againstN`. With Cramer's rule, each
    // position is a numerator divided by `denominator`. Here, both have the opposite of their usual sign, which doesn't
    // change the position. The lines cross on a segment if its position is from 0 to 1. `isOnSegment` checks this
    // without dividing.
    const Vector2 alongM = VectorBetween(m1, m2);
    const Vector2 againstN = VectorBetween(n2, n1); // From `n2` back to `n1`, so it is subtracted.
    const Vector2 fromNToM = VectorBetween(n1, m1);
    const float denominator = alongM.y * againstN.x - alongM.x * againstN.y;
    const bool areParallel = std::abs(denominator) < 0.0001f;
    if (areParallel)
        return false;
    const auto isOnSegment = [=](float numerator) {
        return std::min(denominator, 0.0f) <= numerator && numerator <= std::max(denominator, 0.0f);
    };
    const float numeratorOnM = againstN.y * fromNToM.x - againstN.x * fromNToM.y;
    const float numeratorOnN = alongM.x * fromNToM.y - alongM.y * fromNToM.x;
    return isOnSegment(numeratorOnM) && isOnSegment(numeratorOnN);
}

bool RealmMath::Intersect(RealmCoordinate m1, RealmCoordinate m2, const RealmRange& range) {
    return m1.IsInRange(range) || m2.IsInRange(range) || Intersect(m1, m2, range.BottomLeft(), range.BottomRight()) ||
           Intersect(m1, m2, range.TopLeft(), range.TopRight()) ||
           Intersect(m1, m2, range.BottomLeft(), range.TopLeft()) ||
           Intersect(m1, m2, range.BottomRight(), range.TopRight());
}

} // namespace Pellory
