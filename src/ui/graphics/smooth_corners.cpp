#include "ui/graphics/smooth_corners.h"

#include "runtime/dictionary.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// The radii of the smallest and the largest disc that `DiscTexture` draws, in pixels. A smaller disc wouldn't be
/// opaque in the middle. For larger corners, the largest disc is stretched.
constexpr int smallestDisc = 2;
constexpr int largestDisc = 192;
constexpr Vector2 discMiddle{0.5f, 0.5f};
/// The middle of the disc's texture. All parts without a curve are drawn with it.
constexpr Rect opaqueUv{discMiddle.x, discMiddle.y, 0, 0};

Bitmap DrawDisc(int radius) {
    Bitmap disc{{2 * radius, 2 * radius}, {}};
    for (int y = -radius; y < radius; ++y) {
        for (int x = -radius; x < radius; ++x) {
            const float distance = (Vector2Int{x, y}.ToFloat() + Vector2{0.5f, 0.5f}).Magnitude();
            // The alpha falls from 1 to 0 across one pixel at the edge. `Color32::From` limits it to this range.
            const float alpha = static_cast<float>(radius) + 0.5f - distance;
            disc.pixels.push_back(Color32::From(Color::White().WithAlpha(alpha)));
        }
    }
    return disc;
}

Ref<Texture> DiscTexture(int radius) {
    static Dictionary<int, Ref<Texture>> discs;
    if (!discs.Contains(radius))
        discs.Set(radius, New<Texture>(DrawDisc(radius)));
    return discs.At(radius);
}

Rect RectBetween(Vector2 a, Vector2 b) {
    return Rect::FromMinMax(Vector2::Min(a, b), Vector2::Max(a, b));
}

void AddUnlessEmpty(MeshBuilder& mesh, const Rect& rect, Color32 color, const Rect& uv) {
    if (rect.width > 0 && rect.height > 0)
        mesh.AddQuad(rect, color, uv);
}

Vertex FadedOut(Vertex vertex, Vector2 shift) {
    vertex.position += Vector3::FromXY(shift);
    vertex.color.a = 0;
    return vertex;
}

} // namespace

void FillSmoothRoundedRect(MeshBuilder& mesh, const Rect& rect, const CornerRadii& radii, Color32 color,
                           float pixelsPerUnit) {
    // Rounds the radii to whole pixels of the screen. Each corner shows a quarter of a disc, whose texture then usually
    // needn't be scaled.
    const float limit = std::floor(std::min(rect.width, rect.height) / 2 * pixelsPerUnit);
    CornerRadii radiiInPixels = radii;
    for (float& radius : radiiInPixels)
        radius = Clamp(std::round(radius * pixelsPerUnit), 0, limit);
    mesh.Reset(DiscTexture(Clamp(RoundToInt(std::ranges::max(radiiInPixels)), smallestDisc, largestDisc)));

    constexpr std::array<Vector2, 4> corners{{{0, 1}, {1, 1}, {1, 0}, {0, 0}}};
    const Vector2 middle = rect.Center();
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vector2 outer = rect.Min() + rect.Size().Scaled(corners[i]);
        const Vector2 inwards = Vector2::One() - corners[i] * 2;
        const Vector2 inner = outer + inwards * (radiiInPixels[i] / pixelsPerUnit);
        // A quarter of the rectangle consists of the round corner and two rectangles, which fill the rest. `corners`
        // are also the corners of the disc's texture.
        AddUnlessEmpty(mesh, RectBetween(outer, inner), color, RectBetween(corners[i], discMiddle));
        AddUnlessEmpty(mesh, RectBetween({inner.x, outer.y}, {middle.x, inner.y}), color, opaqueUv);
        AddUnlessEmpty(mesh, RectBetween({outer.x, inner.y}, middle), color, opaqueUv);
    }
}

// The vertices of the mesh must form its outline, in clockwise order.
void FeatherOutline(MeshBuilder& mesh, float width) {
    const std::vector<Vertex> outline(mesh.Vertices().begin(), mesh.Vertices().end());
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vertex& from = outline[i];
        const Vertex& to = outline[(i + 1) % outline.size()];
        const Vector2 along = (to.position - from.position).XY().Normalized();
        const Vector2 outward = Vector2{-along.y, along.x} * width;
        // Horizontal and vertical edges are sharp without this.
        const bool isSlanted = std::abs(along.x * along.y) > 0.01f;
        if (isSlanted)
            mesh.AddQuad({from, FadedOut(from, outward), FadedOut(to, outward), to});
    }
}

} // namespace Nuvo
