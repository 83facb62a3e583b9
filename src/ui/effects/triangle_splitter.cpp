#include "ui/effects/triangle_splitter.h"

#include "runtime/numeric.h"

namespace Nuvo {
namespace {

using Polygon = std::vector<Vertex>;

/// Returns the vertex where an edge crosses the position `stop` along `axis`. It is white until the gradient colours
/// it. Graphics are flat, so it gets the depth and the normal of `from`.
Vertex CreateSplitVertex(const Vertex& from, const Vertex& to, float stop, int axis) {
    const float t = (from.position[axis] - stop) / (from.position[axis] - to.position[axis]);
    Vector3 position =
        Vector3::FromXY(Vector2::LerpUnclamped(from.position.XY(), to.position.XY(), t), from.position.z);
    position[axis] = stop;
    return {.position = position,
            .uv0 = {LerpUnclamped(from.uv0.x, to.uv0.x, t), LerpUnclamped(from.uv0.y, to.uv0.y, t)},
            .normal = from.normal,
            .tangent = {}};
}

/// Cuts a convex polygon in two at the position `stop` along `axis`. Returns the part before `stop`, and leaves the
/// part after it in `polygon`.
Polygon TakePartBefore(float stop, int axis, Polygon& polygon) {
    Polygon before;
    Polygon after;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Vertex& from = polygon[i];
        const Vertex& to = polygon[(i + 1) % polygon.size()];
        const float start = from.position[axis];
        const float end = to.position[axis];
        if (start <= stop)
            before.push_back(from);
        if (start >= stop)
            after.push_back(from);
        if (std::min(start, end) < stop && stop < std::max(start, end)) {
            // Always calculates the new vertex from the edge's end with the smaller position. So two triangles with a
            // common edge get exactly the same point.
            before.push_back(start < end ? CreateSplitVertex(from, to, stop, axis)
                                         : CreateSplitVertex(to, from, stop, axis));
            after.push_back(before.back());
        }
    }
    polygon = std::move(after);
    return before;
}

void AddPolygon(MeshBuilder& mesh, const Polygon& polygon) {
    if (polygon.size() < 3)
        return;
    const int first = mesh.VertexCount();
    for (const Vertex& vertex : polygon)
        mesh.AddVertex(vertex);
    for (int i = first + 2; i < mesh.VertexCount(); ++i)
        mesh.AddTriangle(first, i - 1, i);
}

} // namespace

void SplitTrianglesAtGradientStops(MeshBuilder& mesh, std::span<const float> stops, int axis) {
    if (stops.empty())
        return;
    const MeshBuilder original = std::exchange(mesh, {});
    // Three vertices at a time form a triangle.
    const std::vector<Vertex> vertices = original.TriangleList();
    auto section = original.Sections().begin();
    for (size_t first = 0; first < vertices.size(); first += 3) {
        // Each section of the mesh has its own texture, and begins at a certain triangle.
        for (; section != original.Sections().end() && section->firstIndex <= first; ++section)
            mesh.UseTexture(section->texture);
        Polygon rest{vertices[first], vertices[first + 1], vertices[first + 2]};
        for (const float stop : stops)
            AddPolygon(mesh, TakePartBefore(stop, axis, /*polygon=*/rest));
        AddPolygon(mesh, rest);
    }
}

} // namespace Nuvo
