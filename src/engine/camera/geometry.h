#pragma once

#include "engine/math/vector.h"

#include <optional>

namespace Engine {

struct Ray {
    Vector3 GetPoint(float distance) const { return origin + direction * distance; }

    Vector3 origin;
    /// Of length 1.
    Vector3 direction = Vector3::Forward();
};

struct Plane {
    static Plane Through(Vector3 point, Vector3 normal);

    /// How far along the ray it is met; nothing when it is parallel or behind.
    std::optional<float> Raycast(const Ray& ray) const;

    Vector3 normal = Vector3::Up();
    /// How far the origin lies in front of it.
    float distance = 0;
};

/// An upright box.
struct Bounds {
    static Bounds FromSize(Vector3 center, Vector3 size) { return {center, size / 2}; }
    static Bounds FromMinMax(Vector3 min, Vector3 max) { return {(min + max) / 2, (max - min) / 2}; }

    Vector3 Min() const { return center - extents; }
    Vector3 Max() const { return center + extents; }
    Vector3 Size() const { return extents * 2; }

    Vector3 ClosestPoint(Vector3 point) const { return Vector3::Min(Vector3::Max(point, Min()), Max()); }
    void Encapsulate(Vector3 point) { *this = FromMinMax(Vector3::Min(Min(), point), Vector3::Max(Max(), point)); }

    /// How far along the ray it is entered, in lengths of the direction; 0 from inside.
    std::optional<float> Raycast(const Ray& ray) const;

    bool operator==(const Bounds&) const = default;

    Vector3 center;
    /// Half the size.
    Vector3 extents;
};

} // namespace Engine
