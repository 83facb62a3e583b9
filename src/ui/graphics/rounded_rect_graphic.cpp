#include "ui/graphics/rounded_rect_graphic.h"

#include "runtime/fields.h"
#include "ui/graphics/smooth_corners.h"

namespace Nuvo {
namespace {

NAMED_ENUM(CornerName, None = 0, TopLeft = 1, TopRight = 2, Top = 3, BottomRight = 4, Right = 6, BottomLeft = 8, Left = 9, Bottom = 12, All = 15);

/// Converts `Corners` flags from and to their names in XML, such as "top" or "top_left, bottom_right".
struct CornerNames {
    static void Read(const Value& data, int& corners, ReadContext& context) {
        corners = 0;
        for (const CornerName name : FromValue<std::vector<CornerName>>(data, context))
            corners |= static_cast<int>(name);
    }

    static Value Write(int corners, WriteContext& context) {
        return ToValue(std::vector{CornerName{corners}}, context);
    }
};

/// The triangles that fill one corner. The corner's arc goes anticlockwise. If the corner isn't round, `squareCorner`
/// is the direction to its outermost point. The numbers are indices of vertices that `AddCross` has added.
struct Fan {
    RoundedRectGraphic::Corners corner;
    Vector2 squareCorner;
    int centerVertex;
    int arcStartVertex;
    int arcEndVertex;
};

constexpr std::array<Fan, 4> fans{{{RoundedRectGraphic::TopRight, {1, 1}, 2, 10, 5},
                                   {RoundedRectGraphic::TopLeft, {-1, 1}, 1, 4, 8},
                                   {RoundedRectGraphic::BottomLeft, {-1, -1}, 0, 9, 6},
                                   {RoundedRectGraphic::BottomRight, {1, -1}, 3, 7, 11}}};

/// Adds the rectangle without the squares at its four corners. These are the indices of the vertices:
///
///         4   5
///     8   1   2   10
///     9   0   3   11
///         6   7
void AddCross(MeshBuilder& mesh, const Rect& outer, float radius, Color32 color) {
    const auto [left, bottom] = outer.Min() + Vector2::One() * radius;
    const auto [right, top] = outer.Max() - Vector2::One() * radius;
    const Vector3 points[]{{left, bottom},       {left, top},           {right, top},        {right, bottom},
                           {left, outer.YMax()}, {right, outer.YMax()}, {left, outer.y},     {right, outer.y},
                           {outer.x, top},       {outer.x, bottom},     {outer.XMax(), top}, {outer.XMax(), bottom}};
    for (const Vector3 point : points)
        mesh.AddVertex(point, color);
    // The middle, and the parts above, below, to the left and to the right of it.
    constexpr std::array<int, 4> quads[]{{0, 1, 2, 3}, {1, 4, 5, 2}, {6, 0, 3, 7}, {9, 8, 1, 0}, {3, 2, 10, 11}};
    for (const auto [a, b, c, d] : quads) {
        mesh.AddTriangle(a, b, c);
        mesh.AddTriangle(c, d, a);
    }
}

} // namespace

void RoundedRectGraphic::FillMesh(MeshBuilder& mesh) {
    if (!smooth)
        return FillPolygon(mesh);
    const auto radiusAt = [this](Corners corner) {
        return static_cast<float>(roundedCorners & corner ? cornerRadius : 0);
    };
    FillSmoothRoundedRect(mesh, LocalRect(),
                          {radiusAt(TopLeft), radiusAt(TopRight), radiusAt(BottomRight), radiusAt(BottomLeft)},
                          Color32::From(GetColor()), CanvasPixelsPerUnit());
}

void RoundedRectGraphic::FillPolygon(MeshBuilder& mesh) const {
    const Color32 color = Color32::From(GetColor());
    const auto radius = static_cast<float>(cornerRadius);
    // Fills everything but the corners. The indices in `fans` are those of the vertices that this adds.
    AddCross(mesh, LocalRect(), radius, color);
    for (int quarter = 0; quarter < 4; ++quarter) {
        const Fan& fan = fans[quarter];
        const Vector3 center = mesh.Vertices()[fan.centerVertex].position;
        const bool isRound = (roundedCorners & fan.corner) != 0;
        // A corner that isn't round only gets the vertex at its outermost point, in the direction `squareCorner`.
        const int vertexCount = isRound ? std::max(pointsPerArc, 1) : 1;
        int previous = fan.arcStartVertex;
        for (int i = 1; i <= vertexCount; ++i) {
            const float angle = (quarter + static_cast<float>(i) / (vertexCount + 1)) * std::numbers::pi_v<float> / 2;
            const Vector2 direction = isRound ? Vector2{std::cos(angle), std::sin(angle)} : fan.squareCorner;
            const int next = mesh.AddVertex(center + Vector3::FromXY(direction * radius), color);
            mesh.AddTriangle(fan.centerVertex, next, previous);
            previous = next;
        }
        mesh.AddTriangle(fan.centerVertex, fan.arcEndVertex, previous);
    }
}

void RoundedRectGraphic::Describe(Fields<RoundedRectGraphic>& fields) {
    fields.Inherit<Graphic>()
        .Add("radius", &RoundedRectGraphic::cornerRadius)
        .Add<CornerNames>("corners", &RoundedRectGraphic::roundedCorners)
        .Add("smooth", &RoundedRectGraphic::smooth)
        .Add("arcCount", &RoundedRectGraphic::pointsPerArc);
}

} // namespace Nuvo
