#pragma once

#include "engine/camera/geometry.h"
#include "engine/scene/component.h"

namespace Engine {

/// A shape that ray casts can hit while it is enabled. Colliders don't affect each other.
class Collider : public Component {
public:
    static const std::vector<Collider*>& Enabled();

    /// Returns the distance along the ray at which it enters the collider. It is 0 if the ray starts inside, and null
    /// if the ray misses.
    virtual std::optional<float> Raycast(const Ray& ray) const;

protected:
    virtual Bounds LocalBounds() const = 0;

    void OnEnable() override;
    void OnDisable() override;
};

/// A box that moves, turns and scales with its node.
class BoxCollider final : public Collider {
public:
    static void Describe(Fields<BoxCollider>& fields);

    Vector3 center;
    Vector3 size = Vector3::One();

private:
    Bounds LocalBounds() const override { return Bounds::FromSize(center, size); }
};

/// A rectangle that moves, turns and scales with its node. Only its x and y coordinates in the world count.
class BoxCollider2D final : public Collider {
public:
    /// Ignores the z coordinates of the ray.
    std::optional<float> Raycast(const Ray& ray) const override;

    static void Describe(Fields<BoxCollider2D>& fields);

    Vector2 offset;
    Vector2 size = Vector2::One();

private:
    Bounds LocalBounds() const override { return Bounds::FromSize(Vector3::FromXY(offset), Vector3::FromXY(size)); }
};

} // namespace Engine
