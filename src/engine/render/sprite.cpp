#include "engine/render/sprite.h"

namespace Engine {

Sprite::Sprite(Ref<Texture> texture) : texture(std::move(texture)) {}

Ref<Sprite> Sprite::Fallback() {
    constexpr int side = 32;
    constexpr int square = 8;
    constexpr Color32 shades[] = {{214, 208, 224, 255}, {176, 166, 196, 255}};
    Bitmap chequers{{side, side}, {}};
    // Pixel 8 is in square 1 of row 0, so its sum is odd and it gets the second shade.
    for (int i = 0; i < side * side; ++i)
        chequers.pixels.push_back(shades[(i % side / square + i / side / square) % 2]);
    return New<Sprite>(New<Texture>(std::move(chequers)));
}

Rect Sprite::InnerUv() const {
    const Vector2 size = Size();
    // If the left border is 10 of 40 pixels, the inner part starts at 0.25.
    return Rect::FromMinMax({border.x / size.x, border.y / size.y}, {1 - border.z / size.x, 1 - border.w / size.y});
}

} // namespace Engine
