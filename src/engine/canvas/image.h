#pragma once

#include "engine/canvas/graphic.h"

namespace Engine {

class Sprite;

/// `Sliced` draws a sprite without borders as `Simple` does.
NAMED_ENUM(ImageType, Simple, Sliced, Filled);
/// Where a filled image begins: at a side, or as a clock's hand that starts at the top.
NAMED_ENUM(FillMethod, FromLeft, FromRight, FromBottom, FromTop, Clockwise, Anticlockwise);

/// A sprite, or without one a plain rectangle.
class Image : public Graphic, public ILayoutElement {
public:
    Image();
    ~Image() override;

    const Ref<Sprite>& GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value);
    /// Shown in place of the sprite while it is set.
    void SetOverrideSprite(Ref<Sprite> value);
    const Ref<Sprite>& ShownSprite() const { return overrideSprite ? overrideSprite : sprite; }

    ImageType Type() const { return type; }

    /// From 0 to 1.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value);

    /// Pixels of the sprite to a unit of the canvas.
    float PixelsPerUnit() const;

    LayoutSizes Measure(int axis) override;

    static void Describe(Fields<Image>& fields);

protected:
    void FillMesh(MeshBuilder& mesh) override;
    Ref<Texture> MainTexture() const override;

private:
    bool IsSliced() const;
    Rect DrawnRect() const;
    void FillPartly(MeshBuilder& mesh, Color32 color) const;

    Ref<Sprite> sprite;
    Ref<Sprite> overrideSprite;
    ImageType type = ImageType::Sliced;
    /// Not for a sliced one.
    bool preserveAspect = false;
    /// Enlarges a sliced sprite's borders, so that one drawing serves every corner radius.
    float borderScale = 1;
    FillMethod fillMethod = FillMethod::FromLeft;
    float fillAmount = 1;
};

} // namespace Engine
