#pragma once

#include "engine/math/vector.h"

namespace Pellory {

class RealmFrustumRange;
struct RealmRange;

/// One tile of the realm; y grows upwards. The floor within a building belongs to the site, not to this.
struct RealmCoordinate {
    static constexpr int InvalidCoordinate = -1;

    int x = 0;
    int y = 0;

    /// Stands for no tile.
    static constexpr RealmCoordinate Empty() { return {InvalidCoordinate, InvalidCoordinate}; }
    /// Cuts each axis toward zero.
    static RealmCoordinate FromVector(Vector2 point);

    /// Both axes in one integer; they come back unchanged from -32768 to 32767.
    static constexpr int IndexFromCoordinates(int x, int y) { return x << 16 | (y & 0xFFFF); }
    static constexpr RealmCoordinate CoordinatesFromIndex(int index) {
        return {index >> 16, static_cast<int16_t>(index)};
    }
    constexpr int ToIndex() const { return IndexFromCoordinates(x, y); }

    /// Keep the smaller, or the larger, value of each axis.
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
