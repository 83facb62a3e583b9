/*
 * Converts, merges, hashes and prints tile positions. The range checks are passed on to the range
 * or the frustum, so the rules for their edges live there.
 */
#include "game/realm/records/realm_coordinate.h"

#include "game/realm/records/realm_range.h"
#include "game/realm/scene/realm_frustum_range.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {

RealmCoordinate RealmCoordinate::FromVector(Vector2 point) {
    return {SaturatingCast<int>(point.x), SaturatingCast<int>(point.y)};
}

void RealmCoordinate::Minimize(RealmCoordinate other) {
    *this = {std::min(x, other.x), std::min(y, other.y)};
}

void RealmCoordinate::Maximize(RealmCoordinate other) {
    *this = {std::max(x, other.x), std::max(y, other.y)};
}

bool RealmCoordinate::IsInRange(const RealmRange& range) const {
    return range.Contains(x, y);
}

bool RealmCoordinate::IsInFrustumRange(const RealmFrustumRange& frustum) const {
    return frustum.Contains(*this);
}

int32_t RealmCoordinate::GetHashCode() const {
    // The product wraps because signed overflow would be undefined. For (2, 3), this is 794 ^ 3,
    // so 793.
    return WrappingMultiply(x, 397) ^ y;
}

std::string RealmCoordinate::ToString() const {
    return Format("X: {0} Y: {1}", x, y);
}

} // namespace Pellory
