/*
 * Builds a line as separate quads, one for each pair of neighbouring positions, so fewer than two
 * positions draw nothing. `FillMesh` hands each pair to `AddSegment`, which works only in world
 * space, and then converts the whole mesh at once.
 */
#include "engine/render/line_renderer.h"

#include "engine/camera/camera.h"
#include "runtime/fields.h"

namespace Engine {

void LineRenderer::FillMesh(MeshBuilder& mesh, const Camera& camera) {
    for (size_t i = 1; i < positions.size(); ++i)
        AddSegment(mesh, camera, positions[i - 1], positions[i], width, color);
    // The segments are in world space, but the mesh must be in the space of the node.
    const Affine toLocal = Node().WorldToLocal();
    for (Vertex& vertex : mesh.Vertices())
        vertex.position = toLocal.MapPoint(vertex.position);
}

void LineRenderer::AddSegment(MeshBuilder& mesh, const Camera& camera, Vector3 from, Vector3 to, float width,
                              Color color) {
    const Vector3 sight = camera.IsOrthographic() ? camera.Node().Forward() : from - camera.Node().Position();
    // The cross product is perpendicular to both the line of sight and the segment, so the quad
    // faces the camera. With a sight of (0, 0, 1), a segment along (1, 0, 0) and a width of 0.1,
    // `side` is (0, 0.05, 0).
    const Vector3 side = sight.Cross(to - from).Normalized() * (width / 2);
    const Color32 vertexColor = Color32::From(color);
    mesh.AddQuad({{{from - side, vertexColor, {0, 0}},
                   {from + side, vertexColor, {0, 1}},
                   {to + side, vertexColor, {1, 1}},
                   {to - side, vertexColor, {1, 0}}}});
}

void LineRenderer::Describe(Fields<LineRenderer>& fields) {
    fields.Inherit<Renderer>()
        .Add("positions", &LineRenderer::positions)
        .Add("width", &LineRenderer::width)
        .Add("color", &LineRenderer::color);
}

} // namespace Engine
