#include "engine/render/triangle_projector.h"

#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {
namespace {

/// Triangles may extend beyond the visible area by up to this many pixels without being cut here. The rasteriser's
/// scissor then hides the rest.
constexpr float guardBand = 2048;
constexpr float uvTolerance = 0.001f;
constexpr int maxRepeats = 64;
/// The perspective bends the texture visibly only if the depths at the ends of an edge differ by more than this ratio.
constexpr float flatEnoughRatio = 1.04f;
constexpr int maxDivisions = 10;

float DepthRatio(float a, float b) {
    return std::max(a, b) / std::min(a, b);
}

Color32 Shade(Color32 bytes, const DrawStyle& style) {
    if (style.tint == Color::White() && style.grayscale == 0)
        return bytes;
    const Color color = bytes.ToColor() * style.tint;
    const float gray = color.Grayscale();
    return Color32::From(Color::Lerp(color, {gray, gray, gray, color.a}, style.grayscale));
}

/// Rounds to a whole pixel. A coordinate whose fraction is very close to 0.5 is always rounded up. Otherwise, rounding
/// errors could change the size of a glyph.
float Snap(float coordinate) {
    return std::floor(coordinate + 0.513f);
}

} // namespace

TriangleProjector::Point TriangleProjector::Point::Between(const Point& a, const Point& b, float t) {
    return {Vector3::LerpUnclamped(a.screen, b.screen, t), LerpUnclamped(a.depth, b.depth, t),
            Color32::From(Color::Lerp(a.color.ToColor(), b.color.ToColor(), t)), Vector2::LerpUnclamped(a.uv, b.uv, t)};
}

TriangleProjector::TriangleProjector(std::span<const Vertex> vertices, const DrawStyle& style, float targetHeight,
                                     std::vector<DrawVertex>& output)
    : style(style), targetHeight(targetHeight), output(output) {
    projected.reserve(vertices.size());
    for (const Vertex& vertex : vertices)
        projected.push_back(Project(vertex));
}

/// Returns the part of the polygon in which `distanceInside` is not negative. This is a step of the Sutherland-Hodgman
/// algorithm.
template <class DistanceFunction>
TriangleProjector::Polygon TriangleProjector::PartInside(const Polygon& polygon, DistanceFunction distanceInside) {
    Polygon insidePart;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Point& from = polygon[i];
        const Point& to = polygon[(i + 1) % polygon.size()];
        const float fromDistance = distanceInside(from);
        const float toDistance = distanceInside(to);
        const bool crossesBorder = (fromDistance > 0 && toDistance < 0) || (fromDistance < 0 && toDistance > 0);
        if (fromDistance >= 0)
            insidePart.push_back(from);
        if (crossesBorder)
            insidePart.push_back(Point::Between(from, to, fromDistance / (fromDistance - toDistance)));
    }
    return insidePart;
}

void TriangleProjector::Add(int a, int b, int c, bool isTextured) {
    const Projected& p = projected.at(a);
    const Projected& q = projected.at(b);
    const Projected& r = projected.at(c);
    if ((p.exceededSides & q.exceededSides & r.exceededSides) != 0)
        return;
    const bool repeats = isTextured && (p.needsRepeatedTexture || q.needsRepeatedTexture || r.needsRepeatedTexture);
    // The perspective can't bend the texture if all corners have the same depth.
    const bool hasSingleDepth = p.point.screen.z == q.point.screen.z && p.point.screen.z == r.point.screen.z;
    const bool needsCutting = p.needsCutting || q.needsCutting || r.needsCutting;
    if (hasSingleDepth && !repeats && !needsCutting) {
        for (const Projected* corner : {&p, &q, &r})
            output.push_back(corner->screenVertex);
        return;
    }
    Polygon polygon{p.point, q.point, r.point};
    for (int side = 0; needsCutting && side < sideCount; ++side)
        polygon = PartInside(polygon, [&](const Point& point) { return DistancesToSides(point)[side]; });
    if (repeats)
        AddRepeating(polygon);
    else
        AddPolygon(polygon, isTextured);
}

TriangleProjector::Projected TriangleProjector::Project(const Vertex& vertex) const {
    const Vector3 viewPoint = style.toView.MapPoint(vertex.position);
    const Vector2 uv = Vector2{vertex.uv0.x, vertex.uv0.y} + style.uvOffset;
    Projected result{.point = {.screen = style.viewToScreen.MapPoint(viewPoint),
                               .depth = viewPoint.z,
                               .color = Shade(vertex.color, style),
                               .uv = uv}};
    const std::array distances = DistancesToSides(result.point);
    for (int side = 0; side < sideCount; ++side) {
        if (distances[side] >= 0)
            continue;
        result.exceededSides |= 1 << side;
        // The first two sides are the near and the far plane.
        const bool isFrontOrBack = side < 2;
        // The scissor hides what is up to `guardBand` pixels outside of the other four sides, so this needs no cutting.
        // Their distances are pixels multiplied by `screen.z`, because `x` and `y` haven't been divided by it yet.
        const bool isNearby = distances[side] > -guardBand * result.point.screen.z;
        result.needsCutting |= isFrontOrBack || !isNearby;
    }
    result.needsRepeatedTexture = std::min(uv.x, uv.y) < -uvTolerance || std::max(uv.x, uv.y) > 1 + uvTolerance;
    if (!result.needsCutting)
        result.screenVertex = ToScreenVertex(result.point);
    return result;
}

std::array<float, TriangleProjector::sideCount> TriangleProjector::DistancesToSides(const Point& point) const {
    const auto [x, y, w] = point.screen;
    const Rect& clip = style.clip;
    return {point.depth - style.near, style.far - point.depth, x - clip.x * w,
            clip.XMax() * w - x,      y - clip.y * w,          clip.YMax() * w - y};
}

DrawVertex TriangleProjector::ToScreenVertex(const Point& point) const {
    const Vector2 pixel{point.screen.x / point.screen.z, targetHeight - point.screen.y / point.screen.z};
    return {style.snapsToPixels ? Vector2{Snap(pixel.x), Snap(pixel.y)} : pixel,
            point.color,
            {Clamp01(point.uv.x), Clamp01(1 - point.uv.y)}};
}

void TriangleProjector::AddRepeating(const Polygon& polygon) {
    Vector2 min{INFINITY, INFINITY};
    Vector2 max = -min;
    for (const Point& point : polygon) {
        min = Vector2::Min(min, point.uv);
        max = Vector2::Max(max, point.uv);
    }
    const Vector2 first{std::floor(min.x), std::floor(min.y)};
    for (int column = 0; column < maxRepeats && first.x + column < max.x; ++column) {
        for (int row = 0; row < maxRepeats && first.y + row < max.y; ++row) {
            // Keeps only the part of the polygon that one repetition of the texture covers.
            Polygon tile = polygon;
            for (Point& point : tile)
                point.uv -= first + Vector2Int{column, row}.ToFloat();
            for (const int axis : {0, 1}) {
                const auto distanceFromStart = [axis](const Point& point) { return point.uv[axis]; };
                const auto distanceFromEnd = [axis](const Point& point) { return 1 - point.uv[axis]; };
                tile = PartInside(tile, distanceFromStart);
                tile = PartInside(tile, distanceFromEnd);
            }
            AddPolygon(tile, /*isTextured=*/true);
        }
    }
}

void TriangleProjector::AddPolygon(const Polygon& polygon, bool isTextured) {
    for (size_t i = 2; i < polygon.size(); ++i)
        AddDivided(polygon[0], polygon[i - 1], polygon[i], isTextured ? maxDivisions : 0);
}

/// Adds a triangle. If the perspective could bend its texture visibly, divides it first, unless `divisionsLeft` is 0.
void TriangleProjector::AddDivided(const Point& a, const Point& b, const Point& c, int divisionsLeft) {
    const float alongAB = DepthRatio(a.screen.z, b.screen.z);
    const float steepest = std::max({alongAB, DepthRatio(b.screen.z, c.screen.z), DepthRatio(c.screen.z, a.screen.z)});
    const bool isSteep = steepest > flatEnoughRatio;
    if (divisionsLeft == 0 || !isSteep) {
        output.insert(output.end(), {ToScreenVertex(a), ToScreenVertex(b), ToScreenVertex(c)});
    } else if (alongAB < steepest) {
        // Turns the triangle until its steepest edge is the one from `a` to `b`, which is then divided.
        AddDivided(b, c, a, divisionsLeft);
    } else {
        const Point middle = Point::Between(a, b, 0.5f);
        AddDivided(a, middle, c, divisionsLeft - 1);
        AddDivided(middle, b, c, divisionsLeft - 1);
    }
}

} // namespace Engine
