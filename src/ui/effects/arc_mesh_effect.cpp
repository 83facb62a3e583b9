/*
 * Treats x as a position along an arc and y as a distance from it, and converts both to a point.
 */
#include "ui/effects/arc_mesh_effect.h"

#include "runtime/fields.h"

namespace Nuvo {

void ArcMeshEffect::ModifyVertex(Vertex& vertex, const Rect&) const {
    const float width = GetRectTransform().Width();
    // With a width of 200 and a `wrapAngle` of 90, an x of 100 gives 45 degrees.
    const float angle = width != 0 ? vertex.position.x / width * wrapAngle * degreesToRadians : 0;
    const float distance = vertex.position.y + radius;
    vertex.position.x = distance * std::sin(angle);
    vertex.position.y = distance * std::cos(angle) - (offsetByRadius ? radius : 0);
}

void ArcMeshEffect::Describe(Fields<ArcMeshEffect>& fields) {
    fields.Add("radius", &ArcMeshEffect::radius)
        .Add("wrapAngle", &ArcMeshEffect::wrapAngle)
        .Add("offsetByRadius", &ArcMeshEffect::offsetByRadius);
}

} // namespace Nuvo
