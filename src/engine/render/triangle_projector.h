#pragma once

#include "engine/render/draw_list.h"

namespace Engine {

/// Turns the triangles of one mesh into those that a flat rasteriser can draw: it drops what cannot
/// be seen, cuts what passes the camera, repeats textures, and divides where perspective would bend one.
class TriangleProjector {
public:
    TriangleProjector(std::span<const Vertex> vertices, const DrawStyle& style, float targetHeight,
                      std::vector<DrawVertex>& output);

    /// Throws for an index outside the mesh.
    void Add(int a, int b, int c, bool isTextured);

private:
    /// A vertex before the division by w, where all of it can be interpolated.
    struct Point {
        static Point Between(const Point& a, const Point& b, float t);

        Vector3 screen;
        float depth = 0;
        Color32 color;
        Vector2 uv;
    };
    using Polygon = std::vector<Point>;

    struct Projected {
        Point point;
        DrawVertex flat;
        /// A bit for each side of the view that it lies beyond.
        int sidesPassed = 0;
        bool needsCutting = false;
        bool needsRepeating = false;
    };

    static constexpr int sideCount = 6;

    template <class Distance>
    static Polygon Cut(const Polygon& polygon, Distance distance);

    Projected Project(const Vertex& vertex) const;
    /// Negative beyond the side.
    std::array<float, sideCount> DistancesToSides(const Point& point) const;
    DrawVertex Flatten(const Point& point) const;

    void AddRepeating(const Polygon& polygon);
    void AddPolygon(const Polygon& polygon, bool isTextured);
    void AddDivided(const Point& a, const Point& b, const Point& c, int divisionsLeft);

    const DrawStyle& style;
    float targetHeight;
    std::vector<DrawVertex>& output;
    std::vector<Projected> projected;
};

} // namespace Engine
