/*
 * Turns a sprite into a mesh on a rectangle around the node's origin. `LocalRect` works out this
 * rectangle from the size and the pivot, and both the mesh and the bounds use it, so they agree.
 */
#include "engine/render/sprite_renderer.h"

#include "engine/render/sprite.h"
#include "engine/render/sprite_shapes.h"
#include "runtime/fields.h"

namespace Engine {

SpriteRenderer::SpriteRenderer() = default;
SpriteRenderer::~SpriteRenderer() = default;

void SpriteRenderer::SetSprite(Ref<Sprite> value) {
    SetAndRedraw(sprite, std::move(value));
}

Vector2 SpriteRenderer::Size() const {
    // Without an explicit size, 200 pixels at 100 pixels per unit measure 2 units. Without a
    // sprite, the size is zero.
    return size.value_or(sprite ? sprite->Size() / sprite->pixelsPerUnit : Vector2());
}

void SpriteRenderer::FillMesh(MeshBuilder& mesh, const Camera&) {
    if (!sprite)
        return;
    mesh.UseTexture(sprite->GetTexture());
    AddSlicedSprite(mesh, *sprite, LocalRect(), Color32::From(color), 1 / sprite->pixelsPerUnit);
}

std::optional<Bounds> SpriteRenderer::LocalBounds() const {
    const Rect rect = LocalRect();
    return Bounds::FromSize(Vector3::FromXY(rect.Center()), Vector3::FromXY(rect.Size()));
}

Rect SpriteRenderer::LocalRect() const {
    // A size of 2 by 2 with a pivot of (0.5, 0.5) puts the lower left corner at (-1, -1).
    const Vector2 min = -Size().Scaled(pivot.value_or(sprite ? sprite->pivot : Vector2()));
    return Rect::FromMinMax(min, min + Size());
}

void SpriteRenderer::Describe(Fields<SpriteRenderer>& fields) {
    fields.Inherit<Renderer>()
        .Add("sprite", &SpriteRenderer::sprite)
        .Add("color", &SpriteRenderer::color)
        .Add("size", &SpriteRenderer::size)
        .Add("pivot", &SpriteRenderer::pivot);
}

} // namespace Engine
