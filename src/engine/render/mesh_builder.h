#pragma once

#include "engine/render/texture.h"

namespace Engine {

/// Drawing uses the position, the colour and `uv0`; the rest is for mesh effects.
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

/// Triangles, in runs that each have one texture.
class MeshBuilder {
public:
    /// Lasts up to the next section.
    struct Section {
        size_t firstIndex;
        Ref<Texture> texture;
    };

    /// Leaves the textures, so that an effect can put the same triangles back.
    void Clear();
    /// Drops everything, and begins with `texture`.
    void Reset(Ref<Texture> texture = nullptr);

    /// For the triangles added from now on; null is plain white.
    void UseTexture(const Ref<Texture>& texture);

    /// Returns its index.
    int AddVertex(const Vertex& vertex);
    int AddVertex(Vector3 position, Color32 color, Vector2 uv = {});
    void AddTriangle(int a, int b, int c);
    /// In the order bottom left, top left, top right, bottom right.
    void AddQuad(const std::array<Vertex, 4>& corners);
    void AddQuad(const Rect& rect, Color32 color, const Rect& uv = {0, 0, 1, 1});

    /// Three vertices to a triangle.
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
