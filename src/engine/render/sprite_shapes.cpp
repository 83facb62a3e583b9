#include "engine/render/sprite_shapes.h"

#include "engine/render/sprite.h"

#include <algorithm>

namespace Engine {
namespace {

Vector2 PointIn(const Rect& rect, Vector2 fraction) {
    return rect.Min() + rect.Size().Scaled(fraction);
}

/// Rounds a border to whole pixels, because it would get blurred if its texels fell between the pixels.
Vector2 RoundedToPixels(Vector2 border, std::optional<float> pixelsPerUnit) {
    if (!pixelsPerUnit)
        return border;
    return Vector2{std::round(border.x * *pixelsPerUnit), std::round(border.y * *pixelsPerUnit)} / *pixelsPerUnit;
}

/// Returns the point where a line from the centre of the unit square meets the edge of the square. The angle of the
/// line is clockwise from the top.
Vector2 PointOnSquareEdge(float degrees) {
    const Vector2 hand{std::sin(degrees * degreesToRadians), std::cos(degrees * degreesToRadians)};
    return Vector2{0.5f, 0.5f} + hand / (2 * std::max(std::abs(hand.x), std::abs(hand.y)));
}

} // namespace

void AddSlicedSprite(MeshBuilder& mesh, const Sprite& sprite, const Rect& rect, Color32 color, float borderScale,
                     std::optional<float> pixelsPerUnit) {
    Vector2 lowerBorder{sprite.border.x, sprite.border.y};
    Vector2 upperBorder{sprite.border.z, sprite.border.w};
    // Shrinks the borders if they don't fit.
    for (const int axis : {0, 1}) {
        if ((lowerBorder + upperBorder)[axis] > 0)
            borderScale = std::min(borderScale, rect.Size()[axis] / (lowerBorder + upperBorder)[axis]);
    }
    lowerBorder *= borderScale;
    upperBorder *= borderScale;
    const Vector2 lowerRounded = RoundedToPixels(lowerBorder, pixelsPerUnit);
    const Vector2 upperRounded = RoundedToPixels(upperBorder, pixelsPerUnit);
    const Vector2 room = rect.Size() - lowerRounded - upperRounded;
    if (room.x >= 0 && room.y >= 0) {
        lowerBorder = lowerRounded;
        upperBorder = upperRounded;
    }
    // The coordinates of these four points are the lines of a grid with nine cells.
    const std::array positions{rect.Min(), rect.Min() + lowerBorder, rect.Max() - upperBorder, rect.Max()};
    const std::array uvs{sprite.OuterUv().Min(), sprite.InnerUv().Min(), sprite.InnerUv().Max(),
                         sprite.OuterUv().Max()};
    for (int x = 0; x < 3; ++x) {
        for (int y = 0; y < 3; ++y) {
            const auto cellOf = [&](const std::array<Vector2, 4>& grid) {
                return Rect::FromMinMax({grid[x].x, grid[y].y}, {grid[x + 1].x, grid[y + 1].y});
            };
            const Rect cell = cellOf(positions);
            if (cell.width > 0 && cell.height > 0)
                mesh.AddQuad(cell, color, cellOf(uvs));
        }
    }
}

void AddSector(MeshBuilder& mesh, const Rect& rect, Color32 color, float startDegrees, float sweepDegrees) {
    const auto addVertex = [&](Vector2 uv) { return mesh.AddVertex(Vector3::FromXY(PointIn(rect, uv)), color, uv); };
    float angle = std::min(startDegrees, startDegrees + sweepDegrees);
    const float endAngle = angle + std::min(std::abs(sweepDegrees), 360.0f);
    const int center = addVertex({0.5f, 0.5f});
    int previous = addVertex(PointOnSquareEdge(angle));
    while (angle < endAngle) {
        // The corners of the unit square are at 45, 135, 225 and 315 degrees.
        const float nextCorner = (std::floor((angle + 45) / 90) + 1) * 90 - 45;
        angle = std::min(nextCorner, endAngle);
        const int next = addVertex(PointOnSquareEdge(angle));
        mesh.AddTriangle(center, previous, next);
        previous = next;
    }
}

void AddPartOfPicture(MeshBuilder& mesh, const Rect& rect, Color32 color, const Rect& part) {
    mesh.AddQuad(Rect::FromMinMax(PointIn(rect, part.Min()), PointIn(rect, part.Max())), color, part);
}

} // namespace Engine
