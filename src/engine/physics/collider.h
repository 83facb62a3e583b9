#pragma once

#include "engine/camera/geometry.h"
#include "engine/scene/component.h"

namespace Engine {

/// A shape that ray casts find while it is enabled. Nothing collides with it.
class Collider : public Component {
public:
    static const std::vector<Collider*>& Enabled();

    /// How far along the ray it is entered; 0 from inside.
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

/// A rectangle in the world's x and y, where depth does not count.
class BoxCollider2D final : public Collider {
public:
    /// The z of the ray is ignored.
    std::optional<float> Raycast(const Ray& ray) const override;

    static void Describe(Fields<BoxCollider2D>& fields);

    Vector2 offset;
    Vector2 size = Vector2::One();

private:
    Bounds LocalBounds() const override { return Bounds::FromSize(Vector3::FromXY(offset), Vector3::FromXY(size)); }
};

} // namespace Engine
