#pragma once

#include "engine/render/texture.h"

namespace Engine {

/// A texture with the values that are needed to place it: its borders, its pivot and its scale in the world.
class Sprite : public Asset {
public:
    static constexpr float defaultPixelsPerUnit = 100;

    explicit Sprite(Ref<Texture> texture);

    /// Returns the sprite that is drawn if a picture is missing.
    static Ref<Sprite> Fallback();

    const Ref<Texture>& GetTexture() const { return texture; }
    /// Returns the size of the texture in pixels.
    Vector2 Size() const { return texture->Size().ToFloat(); }
    bool HasBorder() const { return border != Vector4(); }

    /// `OuterUv` returns the texture coordinates of the whole sprite, and `InnerUv` those of the part inside the
    /// borders.
    Rect OuterUv() const { return {0, 0, 1, 1}; }
    Rect InnerUv() const;

    /// The widths of the left, bottom, right and top borders in pixels. `AddSlicedSprite` stretches the sprite without
    /// widening its borders.
    Vector4 border;
    Vector2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = defaultPixelsPerUnit;

private:
    Ref<Texture> texture;
};

} // namespace Engine
