/*
 * Collects vertices, indices and texture sections for a mesh. A section stores only its first
 * index and ends where the next one starts, so `UseTexture` must be called before the triangles
 * that it applies to.
 */
#include "engine/render/mesh_builder.h"

namespace Engine {

void MeshBuilder::Clear() {
    vertices.clear();
    indices.clear();
}

void MeshBuilder::Reset(Ref<Texture> texture) {
    Clear();
    sections.assign(1, {0, std::move(texture)});
}

void MeshBuilder::UseTexture(const Ref<Texture>& texture) {
    // Removes sections that have no triangles.
    while (!sections.empty() && sections.back().firstIndex >= indices.size())
        sections.pop_back();
    // If the last remaining section already has this texture, it simply continues. On a new
    // builder, the initial section at index 0 is dropped above, and one with `texture` takes its
    // place at index 0.
    if (sections.empty() || sections.back().texture != texture)
        sections.push_back({indices.size(), texture});
}

int MeshBuilder::AddVertex(const Vertex& vertex) {
    vertices.push_back(vertex);
    return VertexCount() - 1;
}

int MeshBuilder::AddVertex(Vector3 position, Color32 color, Vector2 uv) {
    return AddVertex({position, color, {uv.x, uv.y}});
}

void MeshBuilder::AddTriangle(int a, int b, int c) {
    indices.insert(indices.end(), {a, b, c});
}

void MeshBuilder::AddQuad(const std::array<Vertex, 4>& corners) {
    const int first = VertexCount();
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    // The two triangles share the diagonal from the first to the third corner. If the mesh already
    // has 4 vertices, the indices are 4, 5, 6 and 6, 7, 4.
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void MeshBuilder::AddQuad(const Rect& rect, Color32 color, const Rect& uv) {
    AddQuad({{{{rect.x, rect.y}, color, {uv.x, uv.y}},
              {{rect.x, rect.YMax()}, color, {uv.x, uv.YMax()}},
              {{rect.XMax(), rect.YMax()}, color, {uv.XMax(), uv.YMax()}},
              {{rect.XMax(), rect.y}, color, {uv.XMax(), uv.y}}}});
}

std::vector<Vertex> MeshBuilder::TriangleList() const {
    std::vector<Vertex> list;
    list.reserve(indices.size());
    for (const int index : indices)
        list.push_back(vertices.at(index));
    return list;
}

} // namespace Engine
