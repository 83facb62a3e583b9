/*
 * Stores the pixels of a texture and replaces rectangles of them. Each replacement is also
 * recorded as a block, so that a reader that remembers a version can ask for just the later
 * changes.
 */
#include "engine/render/texture.h"

#include "engine/render/screen.h"

#include <algorithm>

namespace Engine {
namespace {

size_t AreaOf(Vector2Int size) {
    // A negative side would turn into a huge number in the cast below.
    if (size.x < 0 || size.y < 0)
        throw ArgumentError("A picture cannot measure " + size.ToString());
    return static_cast<size_t>(size.x) * size.y;
}

} // namespace

Texture::Texture(Vector2Int size, Color32 fill) : bitmap{size, std::vector(AreaOf(size), fill)} {}

Texture::Texture(Bitmap bitmap) : bitmap(std::move(bitmap)) {}

void Texture::SetPixels(Vector2Int corner, Vector2Int size, std::span<const Color32> pixels) {
    // A negative `size` can pass this test, but `AreaOf` then throws.
    const bool fits = corner.x >= 0 && corner.y >= 0 && size.x <= Width() - corner.x && size.y <= Height() - corner.y;
    // A `RenderTexture`, for example, has no pixels.
    const bool hasPixels = !bitmap.pixels.empty();
    if (!fits || pixels.size() != AreaOf(size) || !hasPixels)
        throw ArgumentError("The pixels do not fit the texture");
    for (size_t row = 0; row < static_cast<size_t>(size.y); ++row)
        std::copy_n(pixels.data() + row * size.x, size.x, bitmap.pixels.data() + (corner.y + row) * Width() + corner.x);
    changes.push_back({corner, size});
    Screen::Invalidate();
}

Rect Texture::UvOf(Vector2Int corner, Vector2Int size) const {
    const Vector2 whole = Size().ToFloat();
    // Rows count from the top but texture coordinates from the bottom: the top 25 rows of 100
    // start at 0.75.
    return {corner.x / whole.x, 1 - (corner.y + size.y) / whole.y, size.x / whole.x, size.y / whole.y};
}

} // namespace Engine
