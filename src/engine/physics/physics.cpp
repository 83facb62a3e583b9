#include "engine/physics/physics.h"

namespace Engine {
namespace {

enum class FromInside { Hit, Miss };

template <class Shape>
std::optional<RaycastHit> Nearest(const Ray& ray, uint32_t layerMask, FromInside fromInside) {
    std::optional<RaycastHit> nearest;
    for (Collider* collider : Collider::Enabled()) {
        if (typeid(*collider) != typeid(Shape) || (layerMask >> collider->Node().Layer() & 1) == 0)
            continue;
        const std::optional<float> distance = collider->Raycast(ray);
        if (!distance || (*distance == 0 && fromInside == FromInside::Miss))
            continue;
        if (!nearest || *distance < nearest->distance)
            nearest = RaycastHit{collider, ray.GetPoint(*distance), *distance};
    }
    return nearest;
}

} // namespace

std::optional<RaycastHit> Physics::Raycast(const Ray& ray, uint32_t layerMask) {
    return Nearest<BoxCollider>(ray, layerMask, FromInside::Miss);
}

std::optional<RaycastHit> Physics::Raycast2D(Vector2 origin, Vector2 direction, uint32_t layerMask) {
    const Ray ray{Vector3::FromXY(origin), Vector3::FromXY(direction.Normalized())};
    return Nearest<BoxCollider2D>(ray, layerMask, FromInside::Hit);
}

} // namespace Engine
