#pragma once

#include "engine/render/texture.h"

namespace Engine {

/// A vertex of a mesh. Drawing only uses the position, the colour and `uv0`. The other members are for effects that
/// modify the mesh.
struct Vertex {
    Vector3 position;
    Color32 color{255, 255, 255, 255};
    Vector4 uv0 = {};
    Vector4 uv1 = {};
    Vector4 uv2 = {};
    Vector4 uv3 = {};
    Vector3 normal{0, 0, -1};
    Vector4 tangent{1, 0, 0, -1};
};

/// Builds a mesh of triangles, which is divided into sections with one texture each.
class MeshBuilder {
public:
    /// The triangles from `firstIndex` up to the next section.
    struct Section {
        size_t firstIndex;
        Ref<Texture> texture;
    };

    /// Removes all vertices and triangles, but keeps the sections with their textures. An effect can then add the
    /// triangles again in a modified form.
    void Clear();
    /// Removes everything. The next triangles use `texture`.
    void Reset(Ref<Texture> texture = nullptr);

    /// Sets the texture of all triangles that are added from now on. If it is null, they only have the colours of their
    /// vertices.
    void UseTexture(const Ref<Texture>& texture);

    /// Adds a vertex and returns its index.
    int AddVertex(const Vertex& vertex);
    int AddVertex(Vector3 position, Color32 color, Vector2 uv = {});
    void AddTriangle(int a, int b, int c);
    /// Adds a quad. Its corners are in the order bottom left, top left, top right, bottom right.
    void AddQuad(const std::array<Vertex, 4>& corners);
    void AddQuad(const Rect& rect, Color32 color, const Rect& uv = {0, 0, 1, 1});

    /// Returns the vertices of all triangles, three for each triangle.
    std::vector<Vertex> TriangleList() const;

    int VertexCount() const { return static_cast<int>(vertices.size()); }
    int TriangleCount() const { return static_cast<int>(indices.size() / 3); }
    std::span<Vertex> Vertices() { return vertices; }
    std::span<const Vertex> Vertices() const { return vertices; }
    std::span<const int> Indices() const { return indices; }
    std::span<const Section> Sections() const { return sections; }

private:
    std::vector<Vertex> vertices;
    std::vector<int> indices;
    std::vector<Section> sections{{0, nullptr}};
};

} // namespace Engine
