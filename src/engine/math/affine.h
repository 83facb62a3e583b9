#pragma once

#include "engine/math/quaternion.h"

namespace Engine {

/// An affine transformation from one space to another. Its members say where the three axes and the origin are in the
/// target space. `a * b` applies `b` first.
struct Affine {
    Vector3 xAxis = Vector3::Right();
    Vector3 yAxis = Vector3::Up();
    Vector3 zAxis = Vector3::Forward();
    Vector3 origin;

    /// Returns a transformation that scales, then rotates, then moves.
    static Affine From(Vector3 position, Quaternion rotation, Vector3 scale);

    constexpr Vector3 MapVector(Vector3 v) const { return xAxis * v.x + yAxis * v.y + zAxis * v.z; }
    constexpr Vector3 MapPoint(Vector3 p) const { return MapVector(p) + origin; }

    constexpr Affine operator*(const Affine& inner) const {
        return {MapVector(inner.xAxis), MapVector(inner.yAxis), MapVector(inner.zAxis), MapPoint(inner.origin)};
    }

    constexpr bool operator==(const Affine&) const = default;

    /// Returns the inverse of `From` with the same arguments. If the scale of an axis is 0, the inverse maps all points
    /// to 0 on that axis.
    static Affine InverseOf(Vector3 position, Quaternion rotation, Vector3 scale);
};

} // namespace Engine
