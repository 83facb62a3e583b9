#include "ui/graphics/capsule_image.h"

#include "engine/render/sprite.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

/// Returns the factor by which two borders must be scaled to fit into `length` together. It is 1 if they already fit.
float FittingShare(float borders, float length) {
    return borders > length && borders > 0 ? Clamp01(length / borders) : 1;
}

} // namespace

void CapsuleImage::FillMesh(MeshBuilder& mesh) {
    if (ShownSprite() && ShownSprite()->HasBorder())
        FillSlices(mesh, *ShownSprite(), GetImageRect());
    else
        mesh.AddQuad(GetImageRect(), Color32::From(GetColor()));
}

void CapsuleImage::FillSlices(MeshBuilder& mesh, const Sprite& shown, const Rect& rect) const {
    const Vector2 scale{rect.height / std::max(shown.Size().y, 1.0f), 1 / PixelsPerUnit()};
    const Vector2 near = Vector2{shown.border.x, shown.border.y}.Scaled(scale);
    const Vector2 far = Vector2{shown.border.z, shown.border.w}.Scaled(scale);
    const Vector2 share{FittingShare(near.x + far.x, rect.width), FittingShare(near.y + far.y, rect.height)};
    const std::array stops{Vector2(), near.Scaled(share), rect.Size() - far.Scaled(share), rect.Size()};

    std::array uvs{shown.OuterUv().Min(), shown.InnerUv().Min(), shown.InnerUv().Max(), shown.OuterUv().Max()};
    if (CutsCaps() && share.x < 1) {
        uvs[1].x = Lerp(uvs[0].x, uvs[1].x, share.x);
        uvs[2].x = Lerp(uvs[3].x, uvs[2].x, share.x);
    }

    const auto vertexAt = [&](int column, int row) {
        const Vector2 place{stops[column].x, stops[row].y};
        const Vector2 inHeights = rect.height > 0 ? place / rect.height : Vector2();
        return Vertex{.position = Vector3::FromXY(rect.Min() + place),
                      .color = Color32::From(GetColor()),
                      .uv0 = {uvs[column].x, uvs[row].y},
                      .uv1 = {inHeights.x, inHeights.y},
                      .normal = {},
                      .tangent = {}};
    };
    for (int x = 0; x < 3; ++x) {
        for (int y = 0; y < 3; ++y)
            mesh.AddQuad({vertexAt(x, y), vertexAt(x, y + 1), vertexAt(x + 1, y + 1), vertexAt(x + 1, y)});
    }
}

} // namespace Nuvo
