#pragma once

#include "engine/canvas/graphic.h"

namespace Engine {

class Sprite;

/// `Simple` stretches the whole sprite. `Sliced` keeps the size of the sprite's borders, and does the same as `Simple`
/// if there are none. `Filled` shows only a part of the sprite, such as for a progress bar.
NAMED_ENUM(ImageType, Simple, Sliced, Filled);
/// The side from which a `Filled` image is filled. `Clockwise` and `Anticlockwise` fill it like the hand of a clock,
/// beginning at the top.
NAMED_ENUM(FillMethod, FromLeft, FromRight, FromBottom, FromTop, Clockwise, Anticlockwise);

/// Shows a sprite, or a plain rectangle if there is no sprite.
class Image : public Graphic, public ILayoutElement {
public:
    Image();
    ~Image() override;

    const Ref<Sprite>& GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value);
    /// Sets a sprite that is shown instead of the normal one. Null shows the normal one again.
    void SetOverrideSprite(Ref<Sprite> value);
    const Ref<Sprite>& ShownSprite() const { return overrideSprite ? overrideSprite : sprite; }

    ImageType Type() const { return type; }

    /// How much of a `Filled` image is shown, from 0 to 1.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value);

    /// The number of the sprite's pixels per unit of the canvas.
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
    /// Whether the sprite keeps its proportions, instead of being stretched to the whole rectangle. This has no effect
    /// on a sliced sprite.
    bool preserveAspect = false;
    /// The factor by which the borders of a sliced sprite are enlarged. So one picture can be used for corners of
    /// different radii.
    float borderScale = 1;
    FillMethod fillMethod = FillMethod::FromLeft;
    float fillAmount = 1;
};

} // namespace Engine
