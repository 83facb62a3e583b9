#pragma once

#include "engine/math/vector.h"

namespace Engine {

/// A rotation; none by default. `a * b` turns by `b` first.
struct Quaternion {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static constexpr Quaternion Identity() { return {}; }
    /// Turns about z, then x, then y.
    static Quaternion Euler(Vector3 degrees);
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// Turns the z axis to `forward`.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
    static Quaternion Slerp(Quaternion from, Quaternion to, float t);

    /// Each from 0 up to 360.
    Vector3 EulerAngles() const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }

    Quaternion operator*(Quaternion other) const;
    Vector3 operator*(Vector3 vector) const;
    constexpr bool operator==(const Quaternion&) const = default;

    std::string ToString() const;
};

} // namespace Engine
