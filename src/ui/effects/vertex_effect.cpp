/*
 * Measures the rectangle around the whole mesh first, then hands each vertex to the subclass with
 * it, so moved vertices don't affect later ones.
 */
#include "ui/effects/vertex_effect.h"

#include "runtime/numeric.h"

namespace Nuvo {

Rect GetBounds(std::span<const Vertex> vertices) {
    if (vertices.empty())
        return {};
    // Starts at a vertex, not at zero: x from 10 to 30 must give width 20, not 30.
    Vector2 min = vertices.front().position.XY();
    Vector2 max = min;
    for (const Vertex& vertex : vertices) {
        min = Vector2::Min(min, vertex.position.XY());
        max = Vector2::Max(max, vertex.position.XY());
    }
    return Rect::FromMinMax(min, max);
}

void VertexEffect::ModifyMesh(MeshBuilder& mesh) {
    if (!IsActiveAndEnabled())
        return;
    const Rect bounds = GetBounds(mesh.Vertices());
    for (Vertex& vertex : mesh.Vertices())
        ModifyVertex(vertex, bounds);
}

Vector2 VertexEffect::PositionWithin(const Rect& bounds, const Vertex& vertex) {
    return {InverseLerp(bounds.x, bounds.XMax(), vertex.position.x),
            InverseLerp(bounds.y, bounds.YMax(), vertex.position.y)};
}

} // namespace Nuvo
