#include "ui/effects/gradient_mesh_effect.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/effects/triangle_splitter.h"
#include "ui/effects/vertex_effect.h"

#include <algorithm>

namespace Nuvo {
namespace {

constexpr int ellipseSegments = 64;
constexpr float leastStopDistance = 2;

/// Returns a white vertex with the depth and the normal of `original`.
Vertex FanVertex(Vector2 position, Vector2 uv, const Vertex& original) {
    return {.position = Vector3::FromXY(position, original.position.z),
            .uv0 = {uv.x, uv.y},
            .normal = original.normal,
            .tangent = {}};
}

/// Returns the edge of the ellipse that fills `bounds`, for `ReplaceByFan`.
std::vector<Vertex> Ellipse(const Rect& bounds, const Vertex& original) {
    std::vector<Vertex> ring;
    for (int i = 0; i < ellipseSegments; ++i) {
        const float angle = static_cast<float>(i) * 360 / ellipseSegments * degreesToRadians;
        const Vector2 uv = Vector2{std::cos(angle) + 1, std::sin(angle) + 1} / 2;
        ring.push_back(FanVertex(bounds.Min() + bounds.Size().Scaled(uv), uv, original));
    }
    return ring;
}

void ReplaceByFan(MeshBuilder& mesh, const std::vector<Vertex>& ring, Vector2 center) {
    mesh.Reset(mesh.Sections().front().texture);
    for (const Vertex& vertex : ring)
        mesh.AddVertex(vertex);
    // The graphic is flat, so any of its vertices has the right depth and normal.
    const int centerIndex = mesh.AddVertex(FanVertex(center, /*uv=*/{0.5f, 0.5f}, /*original=*/ring.front()));
    for (int i = 1; i < centerIndex; ++i)
        mesh.AddTriangle(i - 1, i, centerIndex);
    mesh.AddTriangle(0, centerIndex - 1, centerIndex);
}

} // namespace

void GradientMeshEffect::SetOffset(float value) {
    Change(offset, Clamp(value, -1, 1));
}

void GradientMeshEffect::SetZoom(float value) {
    Change(zoom, Clamp(value, 0.1f, 10));
}

void GradientMeshEffect::ModifyMesh(MeshBuilder& mesh) {
    if (!IsActiveAndEnabled() || mesh.TriangleCount() == 0)
        return;
    const Rect bounds = GetBounds(mesh.Vertices());
    switch (gradientType) {
    case GradientType::Horizontal: return ApplyLinear(mesh, bounds, /*axis=*/0);
    case GradientType::Vertical: return ApplyLinear(mesh, bounds, /*axis=*/1);
    case GradientType::Radial: return ApplyRadial(mesh, bounds);
    case GradientType::Diamond: return ApplyDiamond(mesh, bounds);
    }
}

GradientMeshEffect::GradientPart GradientMeshEffect::FindVisibleGradient() const {
    // Without an offset, a zoom above 1 hides this fraction of the gradient at each end.
    const float hiddenFraction = (1 - 1 / zoom) / 2;
    // At the offsets -1 and 1, the graphic lies exactly beside the gradient.
    const float shift = offset * (1 - hiddenFraction);
    return {hiddenFraction - shift, 1 - hiddenFraction - shift};
}

void GradientMeshEffect::ApplyLinear(MeshBuilder& mesh, const Rect& bounds, int axis) const {
    // The zoom and the offset determine which part of the gradient the graphic shows.
    const GradientPart visible = FindVisibleGradient();
    if (addsVertices)
        SplitTrianglesAtGradientStops(mesh, FindStops(visible, bounds, axis), axis);
    // `VisibleGradientPerUnit` returns which fraction of the gradient one unit of length shows.
    for (Vertex& vertex : mesh.Vertices()) {
        const float distance = vertex.position[axis] - bounds.Min()[axis];
        const float placeInGradient = distance * VisibleGradientPerUnit(bounds.Size()[axis]) + visible.start;
        Paint(vertex, placeInGradient);
    }
}

void GradientMeshEffect::ApplyRadial(MeshBuilder& mesh, const Rect& bounds) const {
    if (addsVertices)
        ReplaceByFan(mesh, Ellipse(bounds, mesh.Vertices().front()), bounds.Center());
    const Vector2 rate{VisibleGradientPerUnit(bounds.width), VisibleGradientPerUnit(bounds.height)};
    for (Vertex& vertex : mesh.Vertices())
        Paint(vertex, 2 * (vertex.position.XY() - bounds.Center()).Scaled(rate).Magnitude() - offset);
}

void GradientMeshEffect::ApplyDiamond(MeshBuilder& mesh, const Rect& bounds) const {
    // This is the centre only if `bounds.Center()` is (0, 0). So `Diamond` is only for graphics with the pivot in the
    // middle.
    const Vector3 center =
        Vector3::FromXY(Vector2::One() * (bounds.Center().y / 2), mesh.Vertices().front().position.z);
    // In this order, the six corners of a rectangle's two triangles go once around it.
    if (addsVertices)
        ReplaceByFan(mesh, /*ring=*/mesh.TriangleList(), center.XY());
    for (Vertex& vertex : mesh.Vertices())
        Paint(vertex, VisibleGradientPerUnit(bounds.height) * Vector3::Distance(vertex.position, center) - offset);
}

std::vector<float> GradientMeshEffect::FindStops(const GradientPart& visible, const Rect& bounds, int axis) const {
    // The triangles are split at the stops, because between two vertices, a colour can only change evenly.
    std::vector<float> keyPositions;
    std::ranges::transform(effectGradient.colorKeys, std::back_inserter(keyPositions), &Gradient::ColorKey::time);
    std::ranges::transform(effectGradient.alphaKeys, std::back_inserter(keyPositions), &Gradient::AlphaKey::time);
    std::erase_if(keyPositions, [&](float key) { return !(key > visible.start && key < visible.end); });
    std::ranges::sort(keyPositions);

    std::vector<float> stops;
    for (const float key : keyPositions) {
        // The visible part has the length `1 / zoom`.
        const float stop = bounds.Min()[axis] + bounds.Size()[axis] * (key - visible.start) * zoom;
        if (stops.empty() || stop - stops.back() >= leastStopDistance)
            stops.push_back(stop);
    }
    return stops;
}

void GradientMeshEffect::Paint(Vertex& vertex, float time) const {
    vertex.color = Color32::From(BlendColor(vertex.color.ToColor(), effectGradient.Evaluate(time)));
}

Color GradientMeshEffect::BlendColor(Color vertexColor, Color gradientColor) const {
    switch (blendMode) {
    case GradientBlend::Add: return vertexColor + gradientColor;
    case GradientBlend::Multiply: return vertexColor * gradientColor;
    default: return gradientColor;
    }
}

void GradientMeshEffect::Describe(Fields<GradientMeshEffect>& fields) {
    fields.Add("type", &GradientMeshEffect::gradientType)
        .Add("gradient", &GradientMeshEffect::effectGradient)
        .Add("blend", &GradientMeshEffect::blendMode)
        .Add("modifyVertices", &GradientMeshEffect::addsVertices)
        .Property("offset", &GradientMeshEffect::Offset, &GradientMeshEffect::SetOffset)
        .Property("zoom", &GradientMeshEffect::Zoom, &GradientMeshEffect::SetZoom);
}

} // namespace Nuvo
