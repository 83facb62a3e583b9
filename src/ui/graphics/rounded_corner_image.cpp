#include "ui/graphics/rounded_corner_image.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

using Polygon = std::vector<Vector2>;

constexpr float featherPixels = 1.5f;

std::array<float, 4> PerCorner(Vector4 values) {
    return {values.x, values.y, values.z, values.w};
}

Vector2 Divided(Vector2 a, Vector2 b) {
    return {b.x != 0 ? a.x / b.x : 0, b.y != 0 ? a.y / b.y : 0};
}

/// Returns the part of a polygon to the right of the line that goes from `from` to `to`. This is one step of the
/// Sutherland-Hodgman algorithm.
Polygon ClipByEdge(const Polygon& subject, Vector2 from, Vector2 to) {
    const auto leftness = [&](Vector2 point) {
        return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
    };
    Polygon rightPart;
    for (size_t i = 0; i < subject.size(); ++i) {
        const Vector2 start = subject[i];
        const Vector2 end = subject[(i + 1) % subject.size()];
        const float startLeftness = leftness(start);
        const float endLeftness = leftness(end);
        // The point where the polygon's edge crosses the line is found by interpolation. So it is always on the edge,
        // even if the edge is almost parallel to the line.
        if ((startLeftness <= 0) != (endLeftness <= 0))
            rightPart.push_back(Vector2::Lerp(start, end, startLeftness / (startLeftness - endLeftness)));
        if (endLeftness <= 0)
            rightPart.push_back(end);
    }
    return rightPart;
}

Polygon Clip(Polygon subject, const Polygon& outline) {
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vector2 next = outline[(i + 1) % outline.size()];
        // Skips an edge if its ends are at the same place, which can happen where two arcs meet. The direction of such
        // an edge would depend only on rounding errors.
        if (Vector2::Distance(outline[i], next) > 0.001f)
            subject = ClipByEdge(subject, outline[i], next);
    }
    return subject;
}

} // namespace

void RoundedCornerImage::FillMesh(MeshBuilder& mesh) {
    const Color32 color = Color32::From(GetColor());
    if (smooth && !ShownSprite())
        return FillSmoothRoundedRect(mesh, LocalRect(), Radii(), color, CanvasPixelsPerUnit());
    // `offsetUVs` can make the sprite larger or smaller than this image. Only the part inside the outline is drawn.
    for (const Vector2 point : ShownSprite() ? Clip(SpriteCorners(), RoundedOutline()) : RoundedOutline())
        mesh.AddVertex(Vector3::FromXY(point), color, UvAt(point));
    for (int i = 2; i < mesh.VertexCount(); ++i)
        mesh.AddTriangle(0, i - 1, i);
    if (smooth)
        FeatherOutline(mesh, featherPixels / CanvasPixelsPerUnit());
}

CornerRadii RoundedCornerImage::Radii() const {
    const float shorterSide = std::min(LocalRect().width, LocalRect().height);
    CornerRadii radii = PerCorner(useRelativeRadii ? cornerRadiiRelative : cornerRadiiAbsolute);
    for (size_t i = 0; i < radii.size(); ++i) {
        const float radius = useRelativeRadii ? radii[i] * shorterSide : radii[i];
        // A round corner needs at least two vertices.
        radii[i] = PerCorner(cornerRadiiVertexCount)[i] < 2 ? 0 : Clamp(radius, 0, shorterSide / 2);
    }
    return radii;
}

Polygon RoundedCornerImage::RoundedOutline() const {
    // The outline begins at the top left corner and goes clockwise.
    constexpr std::array<Vector2, 4> outward{{{-1, 1}, {1, 1}, {1, -1}, {-1, -1}}};
    const CornerRadii radii = Radii();
    const std::array<float, 4> vertexCounts = PerCorner(cornerRadiiVertexCount);
    Polygon outline;
    for (int corner = 0; corner < 4; ++corner) {
        const float radius = radii[corner];
        const Vector2 center =
            LocalRect().Center() + outward[corner].Scaled(LocalRect().Size() / 2 - Vector2::One() * radius);
        // A corner without a radius is a single point. Each other corner is a quarter circle. At the top left, it goes
        // from 180 to 90 degrees.
        const int vertexCount = radius > 0 ? FloorToInt(vertexCounts[corner]) : 1;
        for (int i = 0; i < vertexCount; ++i) {
            const float angle =
                (180 - 90 * (corner + static_cast<float>(i) / std::max(vertexCount - 1, 1))) * degreesToRadians;
            outline.push_back(center + Vector2{std::cos(angle), std::sin(angle)} * radius);
        }
    }
    return outline;
}

Polygon RoundedCornerImage::SpriteCorners() const {
    // This rectangle may show only a part of the sprite. Corners of the whole sprite can then be outside of it.
    const Rect shownUv = Rect::FromMinMax({offsetUVs.x, offsetUVs.y}, {offsetUVs.z, offsetUVs.w});
    Polygon corners;
    for (const Vector2 uv : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}})
        corners.push_back(LocalRect().Min() + Divided(uv - shownUv.Min(), shownUv.Size()).Scaled(LocalRect().Size()));
    return corners;
}

Vector2 RoundedCornerImage::UvAt(Vector2 point) const {
    const Vector2 fraction = Divided(point - LocalRect().Min(), LocalRect().Size());
    if (!useOffsetUVs)
        return fraction;
    return {LerpUnclamped(offsetUVs.x, offsetUVs.z, fraction.x), LerpUnclamped(offsetUVs.y, offsetUVs.w, fraction.y)};
}

void RoundedCornerImage::Describe(Fields<RoundedCornerImage>& fields) {
    fields.Inherit<Image>()
        .Add("radius", &RoundedCornerImage::cornerRadiiAbsolute)
        .Add("useRelativeRadius", &RoundedCornerImage::useRelativeRadii)
        .Add("relativeRadius", &RoundedCornerImage::cornerRadiiRelative)
        .Add("arcPoints", &RoundedCornerImage::cornerRadiiVertexCount)
        .Add("useOffsetUVs", &RoundedCornerImage::useOffsetUVs)
        .Add("offsetUVs", &RoundedCornerImage::offsetUVs)
        .Add("smooth", &RoundedCornerImage::smooth);
}

} // namespace Nuvo
