#include "ui/graphics/capsule_image.h"

#include "engine/render/sprite.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

/// Returns the factor by which two borders must be scaled to fit into `length` together. It is 1 if they already fit.
float FactorToFit(float borders, float length) {
    return borders > length && borders > 0 ? Clamp01(length / borders) : 1;
}

} // namespace

void CapsuleImage::FillMesh(MeshBuilder& mesh) {
    if (ShownSprite() && ShownSprite()->HasBorder())
        FillSlices(mesh, *ShownSprite(), GetImageRect());
    else
        mesh.AddQuad(GetImageRect(), Color32::From(GetColor()));
}

void CapsuleImage::FillSlices(MeshBuilder& mesh, const Sprite& sprite, const Rect& rect) const {
    // `border` contains the left, bottom, right and top border. The left and the right one scale with the height, so
    // that round ends stay round. The other two keep their size, unless they don't fit.
    const Vector2 scale{rect.height / std::max(sprite.Size().y, 1.0f), 1 / PixelsPerUnit()};
    const Vector2 bottomLeftBorder = Vector2{sprite.border.x, sprite.border.y}.Scaled(scale);
    const Vector2 topRightBorder = Vector2{sprite.border.z, sprite.border.w}.Scaled(scale);
    const Vector2 borders = bottomLeftBorder + topRightBorder;
    const Vector2 factorToFit{FactorToFit(borders.x, rect.width), FactorToFit(borders.y, rect.height)};
    const std::array stops{Vector2(), bottomLeftBorder.Scaled(factorToFit),
                           rect.Size() - topRightBorder.Scaled(factorToFit), rect.Size()};

    std::array uvs{sprite.OuterUv().Min(), sprite.InnerUv().Min(), sprite.InnerUv().Max(), sprite.OuterUv().Max()};
    // If the caps don't fit, `CutsCaps` decides whether only the outer part of each is shown, instead of squeezing the
    // whole cap.
    if (CutsCaps() && factorToFit.x < 1) {
        uvs[1].x = Lerp(uvs[0].x, uvs[1].x, factorToFit.x);
        uvs[2].x = Lerp(uvs[3].x, uvs[2].x, factorToFit.x);
    }

    const auto vertexAt = [&](int column, int row) {
        const Vector2 position{stops[column].x, stops[row].y};
        const Vector2 positionForShader = rect.height > 0 ? position / rect.height : Vector2();
        return Vertex{.position = Vector3::FromXY(rect.Min() + position),
                      .color = Color32::From(GetColor()),
                      .uv0 = {uvs[column].x, uvs[row].y},
                      .uv1 = {positionForShader.x, positionForShader.y},
                      .normal = {},
                      .tangent = {}};
    };
    for (int x = 0; x < 3; ++x) {
        for (int y = 0; y < 3; ++y)
            mesh.AddQuad({vertexAt(x, y), vertexAt(x, y + 1), vertexAt(x + 1, y + 1), vertexAt(x + 1, y)});
    }
}

} // namespace Nuvo
