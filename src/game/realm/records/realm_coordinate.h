#pragma once

#include "engine/math/vector.h"

namespace Pellory {

class RealmFrustumRange;
struct RealmRange;

/// The position of one tile in the city. On the map, the y axis points upwards. The floor within a building isn't part
/// of the position, but is the `z` of a site.
struct RealmCoordinate {
    static constexpr int InvalidCoordinate = -1;

    int x = 0;
    int y = 0;

    /// Returns a coordinate that stands for no tile.
    static constexpr RealmCoordinate Empty() { return {InvalidCoordinate, InvalidCoordinate}; }
    /// Rounds both values towards zero.
    static RealmCoordinate FromVector(Vector2 point);

    /// Packs both values into one integer. `CoordinatesFromIndex` restores them if they are between -32768 and 32767.
    static constexpr int IndexFromCoordinates(int x, int y) { return x << 16 | (y & 0xFFFF); }
    static constexpr RealmCoordinate CoordinatesFromIndex(int index) {
        return {index >> 16, static_cast<int16_t>(index)};
    }
    constexpr int ToIndex() const { return IndexFromCoordinates(x, y); }

    /// Replaces `x` and `y` with the values of the other coordinate where those are smaller. `Maximize` does this where
    /// they are larger.
    void Minimize(RealmCoordinate other);
    void Maximize(RealmCoordinate other);

    Vector2 GetQuadTreePosition() const { return {static_cast<float>(x), static_cast<float>(y)}; }
    bool IsInRange(const RealmRange& range) const;
    bool IsInFrustumRange(const RealmFrustumRange& frustum) const;

    constexpr bool operator==(const RealmCoordinate&) const = default;
    int32_t GetHashCode() const;
    std::string ToString() const;
};

} // namespace Pellory
