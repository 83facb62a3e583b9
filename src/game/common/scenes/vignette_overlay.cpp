/*
 * Builds the overlay from rings of quads around the hole and leaves the inside of the hole without
 * geometry, so that the soft edge comes from blending vertex colours between two radii.
 */
#include "game/common/scenes/vignette_overlay.h"

#include "engine/data/type_registry.h"

#include <cmath>
#include <numbers>

namespace Pellory {
namespace {

constexpr int segments = 64;

Vector2 Direction(int segment) {
    // The modulo gives the end of the last quad exactly the angle 0 of the first one, so rounding
    // leaves no gap.
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(segment % segments) / segments;
    return {std::cos(angle), std::sin(angle)};
}

} // namespace

void VignetteOverlay::FillMesh(MeshBuilder& mesh) {
    const Vector2 center = LocalRect().Center() + hole.center;
    // No corner is farther from the hole than the hole's offset plus half the diagonal. The whole
    // diagonal leaves room for the flat sides of the polygon. With a 1600 by 1200 rectangle and an
    // offset of 500, the radius is 2500, while the corners are at most 1500 away.
    const float coveringRadius = hole.center.Magnitude() + LocalRect().Size().Magnitude();
    const Color32 solid = Color32::From(GetColor());

    const auto addRing = [&](float innerRadius, Color32 innerColor, float outerRadius) {
        for (int segment = 0; segment < segments; ++segment) {
            const Vector2 from = Direction(segment);
            const Vector2 to = Direction(segment + 1);
            mesh.AddQuad({{{Vector3::FromXY(center + from * innerRadius), innerColor},
                           {Vector3::FromXY(center + from * outerRadius), solid},
                           {Vector3::FromXY(center + to * outerRadius), solid},
                           {Vector3::FromXY(center + to * innerRadius), innerColor}}});
        }
    };
    // The first ring is the soft edge of the hole, and the second one covers the rest of the screen.
    addRing(hole.innerRadius, Color32::From(GetColor().WithAlpha(0)), hole.outerRadius);
    // If the soft edge already reaches this far, a second ring would have no width or run inwards.
    if (hole.outerRadius < coveringRadius)
        addRing(hole.outerRadius, solid, coveringRadius);
}

const Registration vignetteOverlay([](TypeRegistry& types) { types.Add<VignetteOverlay>(); });

} // namespace Pellory
