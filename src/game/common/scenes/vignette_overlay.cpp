#include "game/common/scenes/vignette_overlay.h"

#include "engine/data/type_registry.h"

#include <cmath>
#include <numbers>

namespace Pellory {
namespace {

constexpr int segments = 64;

Vector2 Direction(int segment) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(segment % segments) / segments;
    return {std::cos(angle), std::sin(angle)};
}

} // namespace

void VignetteOverlay::FillMesh(MeshBuilder& mesh) {
    const Vector2 center = LocalRect().Center() + hole.center;
    const float pastTheCorners = hole.center.Magnitude() + LocalRect().Size().Magnitude();
    const Color32 solid = Color32::From(GetColor());

    const auto addRing = [&](float inner, Color32 innerColor, float outer) {
        for (int segment = 0; segment < segments; ++segment) {
            const Vector2 from = Direction(segment);
            const Vector2 to = Direction(segment + 1);
            mesh.AddQuad({{{Vector3::FromXY(center + from * inner), innerColor},
                           {Vector3::FromXY(center + from * outer), solid},
                           {Vector3::FromXY(center + to * outer), solid},
                           {Vector3::FromXY(center + to * inner), innerColor}}});
        }
    };
    addRing(hole.innerRadius, Color32::From(GetColor().WithAlpha(0)), hole.outerRadius);
    if (hole.outerRadius < pastTheCorners)
        addRing(hole.outerRadius, solid, pastTheCorners);
}

const Registration vignetteOverlay([](TypeRegistry& types) { types.Add<VignetteOverlay>(); });

} // namespace Pellory
