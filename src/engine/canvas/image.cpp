/*
 * Builds the mesh of a sprite and reports the size it asks for in the layout. The setters go
 * through `ChangeMesh`, so equal values cost nothing, and a real change leads to a later call of
 * `FillMesh`. That function picks one of three paths: slices, a whole quad, or a part of the
 * picture. Drawing and measuring both use `ShownSprite`, so an override replaces the normal sprite
 * in both.
 */
#include "engine/canvas/image.h"

#include "engine/render/sprite.h"
#include "engine/render/sprite_shapes.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

Image::Image() = default;
Image::~Image() = default;

void Image::SetSprite(Ref<Sprite> value) {
    // `Measure` depends on the sprite, so the layout must be renewed together with the mesh.
    if (ChangeMesh(sprite, std::move(value)))
        SetLayoutDirty();
}

void Image::SetOverrideSprite(Ref<Sprite> value) {
    if (ChangeMesh(overrideSprite, std::move(value)))
        SetLayoutDirty();
}

void Image::SetFillAmount(float value) {
    // The value is clamped before it is compared, so setting 1.5 on a full image changes nothing.
    // `Measure` doesn't use the amount, so the layout stays valid.
    ChangeMesh(fillAmount, Clamp01(value));
}

float Image::PixelsPerUnit() const {
    // This is relative to the default density. A sprite with twice that density gives 2, so a
    // picture 200 pixels wide asks for 100 units.
    return ShownSprite() ? ShownSprite()->pixelsPerUnit / Sprite::defaultPixelsPerUnit : 1;
}

LayoutSizes Image::Measure(int axis) {
    if (!ShownSprite())
        return {.min = 0, .preferred = 0};
    // A sliced picture only asks for the size of its borders, because its middle can shrink to nothing.
    const Vector4 border = ShownSprite()->border;
    // `x` and `z` are the borders along the horizontal axis, `y` and `w` those along the vertical
    // one. Borders of 10 and 14 with a scale of 0.5 give 12.
    const Vector2 size =
        IsSliced() ? Vector2{border.x + border.z, border.y + border.w} * borderScale : ShownSprite()->Size();
    return {.min = 0, .preferred = size[axis] / PixelsPerUnit()};
}

void Image::FillMesh(MeshBuilder& mesh) {
    // A `Sliced` image without borders falls through to the plain quad, and a `Filled` one with
    // amount 0 adds no triangles.
    const Color32 color = Color32::From(GetColor());
    // A sliced sprite fills the whole rectangle. `DrawnRect` can be smaller, to preserve the aspect ratio.
    if (IsSliced())
        AddSlicedSprite(mesh, *ShownSprite(), LocalRect(), color, borderScale / PixelsPerUnit(), CanvasPixelsPerUnit());
    else if (type != ImageType::Filled || fillAmount >= 1)
        mesh.AddQuad(DrawnRect(), color);
    else if (fillAmount > 0)
        FillPartly(mesh, color);
}

Ref<Texture> Image::MainTexture() const {
    return ShownSprite() ? ShownSprite()->GetTexture() : nullptr;
}

bool Image::IsSliced() const {
    return type == ImageType::Sliced && ShownSprite() && ShownSprite()->HasBorder();
}

Rect Image::DrawnRect() const {
    const Rect& rect = LocalRect();
    if (!preserveAspect || !ShownSprite())
        return rect;
    const Vector2 nativeSize = ShownSprite()->Size();
    // The smaller ratio makes the whole picture fit. A picture of 200 x 100 in a rectangle of 100
    // x 100 is scaled by 0.5, to 100 x 50.
    const Vector2 size = nativeSize * std::min(rect.width / nativeSize.x, rect.height / nativeSize.y);
    // The pivot divides the space left over. With 50 units to spare in height, a pivot of 0.5
    // leaves 25 below the picture, and a pivot of 0 leaves none.
    const Vector2 min = rect.Min() + (rect.Size() - size).Scaled(GetRectTransform().Pivot());
    return Rect::FromMinMax(min, min + size);
}

void Image::FillPartly(MeshBuilder& mesh, Color32 color) const {
    const Rect rect = DrawnRect();
    switch (fillMethod) {
    case FillMethod::FromLeft: return AddPartOfPicture(mesh, rect, color, {0, 0, fillAmount, 1});
    // The part is given as position and size, in fractions of the picture. An amount of 0.25
    // begins at 0.75 and is 0.25 wide.
    case FillMethod::FromRight: return AddPartOfPicture(mesh, rect, color, {1 - fillAmount, 0, fillAmount, 1});
    case FillMethod::FromBottom: return AddPartOfPicture(mesh, rect, color, {0, 0, 1, fillAmount});
    case FillMethod::FromTop: return AddPartOfPicture(mesh, rect, color, {0, 1 - fillAmount, 1, fillAmount});
    case FillMethod::Clockwise: return AddSector(mesh, rect, color, /*startDegrees=*/0, 360 * fillAmount);
    case FillMethod::Anticlockwise: return AddSector(mesh, rect, color, /*startDegrees=*/0, -360 * fillAmount);
    }
}

// `overrideSprite` isn't described here, so only `SetOverrideSprite` sets it.
void Image::Describe(Fields<Image>& fields) {
    fields.Inherit<Graphic>()
        .Add("sprite", &Image::sprite)
        .Add("type", &Image::type)
        .Add("preserveAspect", &Image::preserveAspect)
        .Add("borderScale", &Image::borderScale)
        .Add("fillMethod", &Image::fillMethod)
        .Add("fillAmount", &Image::fillAmount);
}

} // namespace Engine
