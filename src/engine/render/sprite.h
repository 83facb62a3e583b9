#pragma once

#include "engine/render/texture.h"

namespace Engine {

/// A texture with what it takes to place it: its slice borders, its pivot and its size in the world.
class Sprite : public Asset {
public:
    static constexpr float defaultPixelsPerUnit = 100;

    explicit Sprite(Ref<Texture> texture);

    /// What is drawn in place of a sprite that is missing.
    static Ref<Sprite> Fallback();

    const Ref<Texture>& GetTexture() const { return texture; }
    /// In pixels.
    Vector2 Size() const { return texture->Size().ToFloat(); }
    bool HasBorder() const { return border != Vector4(); }

    /// The texture coordinates of all of it, and of what lies inside the borders.
    Rect OuterUv() const { return {0, 0, 1, 1}; }
    Rect InnerUv() const;

    /// Left, bottom, right and top, in pixels: what slicing does not stretch.
    Vector4 border;
    Vector2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = defaultPixelsPerUnit;

private:
    Ref<Texture> texture;
};

} // namespace Engine
