/*
 * Draws one quad centred on the origin of its node. `FillMesh` and `LocalBounds` must treat `flat`
 * alike, or a camera could skip a visible quad.
 */
#include "engine/render/quad_renderer.h"

#include "runtime/fields.h"

namespace Engine {

void QuadRenderer::FillMesh(MeshBuilder& mesh, const Camera&) {
    mesh.AddQuad(Rect::FromMinMax(-size / 2, size / 2), Color32::From(color));
    if (flat) {
        // Changes every vertex in the mesh, which therefore must be empty before `FillMesh`.
        for (Vertex& vertex : mesh.Vertices())
            std::swap(vertex.position.y, vertex.position.z);
    }
}

std::optional<Bounds> QuadRenderer::LocalBounds() const {
    return Bounds::FromSize({}, flat ? Vector3{size.x, 0, size.y} : Vector3::FromXY(size));
}

void QuadRenderer::Describe(Fields<QuadRenderer>& fields) {
    fields.Inherit<Renderer>()
        .Add("size", &QuadRenderer::size)
        .Add("color", &QuadRenderer::color)
        .Add("flat", &QuadRenderer::flat);
}

} // namespace Engine
