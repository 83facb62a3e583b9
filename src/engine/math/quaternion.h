#pragma once

#include "engine/math/vector.h"

namespace Engine {

/// A rotation. The default value doesn't rotate anything. `a * b` applies `b` first.
struct Quaternion {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static constexpr Quaternion Identity() { return {}; }
    /// Returns a rotation about the z axis, then about x, then about y.
    static Quaternion Euler(Vector3 degrees);
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// Returns a rotation that points the z axis in the direction of `forward`.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
    static Quaternion Slerp(Quaternion from, Quaternion to, float t);

    /// Returns the angles for `Euler`, in degrees. Each is at least 0 and less than 360.
    Vector3 EulerAngles() const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }

    Quaternion operator*(Quaternion other) const;
    Vector3 operator*(Vector3 vector) const;
    constexpr bool operator==(const Quaternion&) const = default;

    std::string ToString() const;
};

} // namespace Engine
