/*
 * Tests every enabled collider in turn and keeps the nearest hit of one exact class, so boxes and
 * rectangles never mix, although both share the list in `Collider`.
 */
#include "engine/physics/physics.h"

namespace Engine {
namespace {

enum class FromInside { Hit, Miss };

template <class ColliderType>
std::optional<RaycastHit> Nearest(const Ray& ray, FromInside fromInside) {
    std::optional<RaycastHit> nearest;
    for (Collider* collider : Collider::Enabled()) {
        if (typeid(*collider) != typeid(ColliderType))
            continue;
        const std::optional<float> distance = collider->Raycast(ray);
        // A distance of 0 means that the ray starts inside. With `Miss`, such a box is skipped, so
        // one farther along can still be found.
        const bool beginsInside = distance == 0.0f;
        if (!distance || (beginsInside && fromInside == FromInside::Miss))
            continue;
        if (!nearest || *distance < nearest->distance)
            nearest = RaycastHit{collider, ray.GetPoint(*distance), *distance};
    }
    return nearest;
}

} // namespace

std::optional<RaycastHit> Physics::Raycast(const Ray& ray) {
    return Nearest<BoxCollider>(ray, FromInside::Miss);
}

std::optional<RaycastHit> Physics::Raycast2D(Vector2 origin, Vector2 direction) {
    const Ray ray{Vector3::FromXY(origin), Vector3::FromXY(direction.Normalized())};
    return Nearest<BoxCollider2D>(ray, FromInside::Hit);
}

} // namespace Engine
