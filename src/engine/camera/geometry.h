#pragma once

#include "engine/math/vector.h"

#include <optional>

namespace Engine {

struct Ray {
    Vector3 GetPoint(float distance) const { return origin + direction * distance; }

    Vector3 origin;
    /// Usually of length 1. The length may differ if the ray was converted to the space of a scaled node.
    Vector3 direction = Vector3::Forward();
};

struct Plane {
    static Plane Through(Vector3 point, Vector3 normal);

    /// Returns how far along the ray it meets the plane, as a multiple of the direction's length. Returns null if the
    /// ray is parallel to the plane or points away from it.
    std::optional<float> Raycast(const Ray& ray) const;

    Vector3 normal = Vector3::Up();
    /// The distance between the plane and the origin of the world. It is negative if `normal` points away from the
    /// origin.
    float distance = 0;
};

/// A box whose edges are parallel to the axes.
struct Bounds {
    static Bounds FromSize(Vector3 center, Vector3 size) { return {center, size / 2}; }
    static Bounds FromMinMax(Vector3 min, Vector3 max) { return {(min + max) / 2, (max - min) / 2}; }

    Vector3 Min() const { return center - extents; }
    Vector3 Max() const { return center + extents; }
    Vector3 Size() const { return extents * 2; }

    Vector3 ClosestPoint(Vector3 point) const { return Vector3::Min(Vector3::Max(point, Min()), Max()); }
    void Encapsulate(Vector3 point) { *this = FromMinMax(Vector3::Min(Min(), point), Vector3::Max(Max(), point)); }

    /// Returns how far along the ray it enters the box, as a multiple of the direction's length. Returns 0 if the ray
    /// begins inside, and null if it misses the box.
    std::optional<float> Raycast(const Ray& ray) const;

    bool operator==(const Bounds&) const = default;

    Vector3 center;
    /// Half of the box's size.
    Vector3 extents;
};

} // namespace Engine
