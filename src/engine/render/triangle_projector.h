#pragma once

#include "engine/render/draw_list.h"

namespace Engine {

/// Converts the triangles of a mesh into two-dimensional ones, and drops most of those that can't be seen. A triangle
/// is divided into several if its texture repeats, or if the perspective would bend the texture.
class TriangleProjector {
public:
    TriangleProjector(std::span<const Vertex> vertices, const DrawStyle& style, float targetHeight,
                      std::vector<DrawVertex>& output);

    /// Adds the triangle between three vertices, given by their indices. Throws if an index is outside the mesh.
    void Add(int a, int b, int c, bool isTextured);

private:
    /// A vertex before the perspective division. Up to then, all of its values can be interpolated linearly.
    struct Point {
        static Point Between(const Point& a, const Point& b, float t);

        /// The position on the screen, multiplied by `z`. `ToScreenVertex` divides by it.
        Vector3 screen;
        float depth = 0;
        Color32 color;
        Vector2 uv;
    };
    using Polygon = std::vector<Point>;

    struct Projected {
        Point point;
        DrawVertex screenVertex;
        /// Has one bit for each side of the visible space. The bit is set if the vertex is beyond that side.
        int exceededSides = 0;
        bool needsCutting = false;
        bool needsRepeatedTexture = false;
    };

    static constexpr int sideCount = 6;

    template <class DistanceFunction>
    static Polygon PartInside(const Polygon& polygon, DistanceFunction distanceInside);

    Projected Project(const Vertex& vertex) const;
    /// Returns the distance of the point from each side of the visible space. It is negative if the point is beyond
    /// that side.
    std::array<float, sideCount> DistancesToSides(const Point& point) const;
    DrawVertex ToScreenVertex(const Point& point) const;

    void AddRepeating(const Polygon& polygon);
    void AddPolygon(const Polygon& polygon, bool isTextured);
    void AddDivided(const Point& a, const Point& b, const Point& c, int divisionsLeft);

    const DrawStyle& style;
    float targetHeight;
    std::vector<DrawVertex>& output;
    std::vector<Projected> projected;
};

} // namespace Engine
