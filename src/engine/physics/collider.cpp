#include "engine/physics/collider.h"

#include "runtime/fields.h"

namespace Engine {
namespace {

std::vector<Collider*> enabledColliders;

} // namespace

const std::vector<Collider*>& Collider::Enabled() {
    return enabledColliders;
}

std::optional<float> Collider::Raycast(const Ray& ray) const {
    if (const Vector3 scale = Node().WorldScale(); scale.x == 0 || scale.y == 0 || scale.z == 0)
        return std::nullopt;
    const Affine toLocal = Node().WorldToLocal();
    return LocalBounds().Raycast({toLocal.MapPoint(ray.origin), toLocal.MapVector(ray.direction)});
}

void Collider::OnEnable() {
    enabledColliders.push_back(this);
}

void Collider::OnDisable() {
    std::erase(enabledColliders, this);
}

void BoxCollider::Describe(Fields<BoxCollider>& fields) {
    fields.Add("center", &BoxCollider::center).Add("size", &BoxCollider::size);
}

std::optional<float> BoxCollider2D::Raycast(const Ray& ray) const {
    const Affine& toWorld = Node().LocalToWorld();
    const Vector2 right = toWorld.xAxis.XY();
    const Vector2 up = toWorld.yAxis.XY();
    const float determinant = right.x * up.y - right.y * up.x;
    if (determinant == 0)
        return std::nullopt;
    // Ignores the depth, and applies the inverse of the matrix that consists of the two axes.
    const auto toLocal = [&](Vector3 v) {
        return Vector3{v.x * up.y - v.y * up.x, v.y * right.x - v.x * right.y, 0} / determinant;
    };
    // Without a direction in the xy plane, the ray hits if it begins inside of the rectangle.
    return LocalBounds().Raycast({toLocal(ray.origin - toWorld.origin), toLocal(ray.direction)});
}

void BoxCollider2D::Describe(Fields<BoxCollider2D>& fields) {
    fields.Add("offset", &BoxCollider2D::offset).Add("size", &BoxCollider2D::size);
}

} // namespace Engine
