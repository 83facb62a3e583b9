/*
 * Provides small value types for positions, directions and sizes, with arithmetic that is mostly
 * inline and usable in constant expressions. Operations return new vectors, and only the compound
 * assignments and the non-const index operators change a vector in place. Longer operations build
 * on shorter ones: lengths come from `Dot`, distances from `Magnitude`, and interpolation from the
 * operators. The functions that need more of the runtime are only declared here.
 */
#pragma once

#include "runtime/equality.h"
#include "runtime/fields_fwd.h"

#include <cmath>
#include <numbers>
#include <string>

// World coordinates are left-handed: x points to the right, y up, and z away from the viewer. Angles are in degrees.
// `==` compares vectors exactly. In data files, a vector is a text such as "1 2 3", or a dictionary with the keys "x",
// "y" and "z".

namespace Engine {

// Angles must be multiplied by this before they go to functions such as `std::sin`, which expect
// radians: 180 becomes pi.
inline constexpr float degreesToRadians = std::numbers::pi_v<float> / 180;
inline constexpr float radiansToDegrees = 180 / std::numbers::pi_v<float>;

struct Vector2 {
    float x = 0;
    float y = 0;

    static constexpr Vector2 Zero() { return {}; }
    static constexpr Vector2 One() { return {1, 1}; }
    static constexpr Vector2 Right() { return {1, 0}; }
    static constexpr Vector2 Up() { return {0, 1}; }

    /// Returns x for axis 0, and y for axis 1.
    constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
    // The axis isn't checked. Each value other than 0 selects y.
    constexpr float operator[](int axis) const { return axis == 0 ? x : y; }

    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator+(Vector2 v) const { return {x + v.x, y + v.y}; }
    constexpr Vector2 operator-(Vector2 v) const { return {x - v.x, y - v.y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    // A divisor of 0 isn't caught and gives infinities or NaN, so callers have to check it first,
    // as `Normalized` does with the length.
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    friend constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
    constexpr Vector2& operator+=(Vector2 v) { return *this = *this + v; }
    constexpr Vector2& operator-=(Vector2 v) { return *this = *this - v; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    // Because the coordinates are compared as floats, 0 equals -0, and a vector with a NaN
    // coordinate doesn't even equal itself.
    constexpr bool operator==(const Vector2&) const = default;

    /// Multiplies the two vectors coordinate by coordinate.
    constexpr Vector2 Scaled(Vector2 v) const { return {x * v.x, y * v.y}; }
    // Positive if the vectors point in similar directions, 0 if they are perpendicular, and
    // negative if they point in opposite directions.
    constexpr float Dot(Vector2 v) const { return x * v.x + y * v.y; }
    // Enough for comparing lengths, and cheaper because it needs no square root. For (3, 4) it is
    // 25, while `Magnitude` is 5.
    constexpr float SqrMagnitude() const { return Dot(*this); }
    float Magnitude() const { return std::sqrt(SqrMagnitude()); }
    /// Returns a vector of length 1 with the same direction. If this vector is too short to have a direction, returns
    /// zero.
    Vector2 Normalized() const;

    static float Distance(Vector2 a, Vector2 b) { return (a - b).Magnitude(); }
    // Works on each coordinate separately, so the result may be neither of the two: (1, 5) and (3,
    // 2) give (1, 2). If one coordinate is NaN, `std::fmin` returns the other.
    static Vector2 Min(Vector2 a, Vector2 b) { return {std::fmin(a.x, b.x), std::fmin(a.y, b.y)}; }
    static Vector2 Max(Vector2 a, Vector2 b) { return {std::fmax(a.x, b.x), std::fmax(a.y, b.y)}; }
    static Vector2 Lerp(Vector2 a, Vector2 b, float t);
    // A `t` outside 0 to 1 continues the line beyond its ends: from 0 to 10, a `t` of 1.5 gives
    // 15. At 1, rounding can make the result differ slightly from `b`.
    static constexpr Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }

    // Must cover the same coordinates as `==`, so a new field has to be added here as well.
    int32_t GetHashCode() const { return CombineHashes(x, y); }
    std::string ToString() const;
    static void Describe(Fields<Vector2>& fields);
};

struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    static constexpr Vector3 Zero() { return {}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }

    static constexpr Vector3 FromXY(Vector2 v, float z = 0) { return {v.x, v.y, z}; }
    constexpr Vector2 XY() const { return {x, y}; }

    // Each axis other than 0 and 1 selects z, without a range check.
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }

    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator+(Vector3 v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Vector3 operator-(Vector3 v) const { return {x - v.x, y - v.y, z - v.z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    friend constexpr Vector3 operator*(float s, Vector3 v) { return v * s; }
    constexpr Vector3& operator+=(Vector3 v) { return *this = *this + v; }
    constexpr Vector3& operator-=(Vector3 v) { return *this = *this - v; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector3&) const = default;

    constexpr Vector3 Scaled(Vector3 v) const { return {x * v.x, y * v.y, z * v.z}; }
    constexpr float Dot(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
    // The result is perpendicular to both vectors, and its sign depends on their order:
    // `Right().Cross(Up())` is (0, 0, 1), which is `Forward()`, and the reverse order gives (0, 0,
    // -1).
    constexpr Vector3 Cross(Vector3 v) const { return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x}; }
    constexpr float SqrMagnitude() const { return Dot(*this); }
    float Magnitude() const { return std::sqrt(SqrMagnitude()); }
    Vector3 Normalized() const;

    static float Distance(Vector3 a, Vector3 b) { return (a - b).Magnitude(); }
    // Leaves x and y to the `Vector2` version, so NaN is treated alike in all three coordinates.
    static Vector3 Min(Vector3 a, Vector3 b) { return FromXY(Vector2::Min(a.XY(), b.XY()), std::fmin(a.z, b.z)); }
    static Vector3 Max(Vector3 a, Vector3 b) { return FromXY(Vector2::Max(a.XY(), b.XY()), std::fmax(a.z, b.z)); }
    static Vector3 Lerp(Vector3 a, Vector3 b, float t);
    static constexpr Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }

    int32_t GetHashCode() const { return CombineHashes(x, y, z); }
    std::string ToString() const;
    static void Describe(Fields<Vector3>& fields);
};

// Only carries four numbers to and from data files and text. It has no arithmetic.
struct Vector4 {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    constexpr bool operator==(const Vector4&) const = default;

    std::string ToString() const;
    static void Describe(Fields<Vector4>& fields);
};

// For whole-number coordinates, which stay exact when added. Scaling needs `ToFloat` first.
struct Vector2Int {
    int x = 0;
    int y = 0;

    constexpr Vector2Int operator+(Vector2Int v) const { return {x + v.x, y + v.y}; }
    constexpr Vector2Int operator-(Vector2Int v) const { return {x - v.x, y - v.y}; }
    constexpr bool operator==(const Vector2Int&) const = default;
    // A float holds whole numbers exactly only up to 16777216, so larger coordinates can be
    // rounded.
    constexpr Vector2 ToFloat() const { return {static_cast<float>(x), static_cast<float>(y)}; }

    int32_t GetHashCode() const { return CombineHashes(x, y); }
    std::string ToString() const;
    static void Describe(Fields<Vector2Int>& fields);
};

} // namespace Engine
