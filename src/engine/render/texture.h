#pragma once

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "runtime/ref.h"

#include <span>
#include <vector>

namespace Engine {

/// A picture as pixels, row by row from the top. The colours are not premultiplied by alpha.
struct Bitmap {
    Color32 At(int x, int y) const { return pixels.at(static_cast<size_t>(y) * size.x + x); }

    Vector2Int size;
    std::vector<Color32> pixels;
};

/// A rectangular part of a bitmap. `corner` is its top left pixel.
struct PixelBlock {
    Vector2Int corner;
    Vector2Int size;
};

/// A picture that meshes can use. Its texture coordinates go from (0, 0) at the bottom left to (1, 1) at the top right.
class Texture : public Asset {
public:
    /// Creates a texture with a single colour. The default is transparent white, because transparent black would darken
    /// the edges when the texture is filtered.
    explicit Texture(Vector2Int size, Color32 fill = {255, 255, 255, 0});
    explicit Texture(Bitmap bitmap);

    Vector2Int Size() const { return bitmap.size; }
    int Width() const { return Size().x; }
    int Height() const { return Size().y; }
    /// Returns the pixels of the texture. A `RenderTexture`, or a texture that is rasterised on demand, has none.
    const Bitmap& Pixels() const { return bitmap; }

    /// Replaces the pixels of a rectangle whose top left pixel is `corner`. Throws `ArgumentError` if the rectangle
    /// doesn't fit into the texture, or if `pixels` has the wrong length.
    void SetPixels(Vector2Int corner, Vector2Int size, std::span<const Color32> pixels);
    /// Returns the texture coordinates of a rectangle whose top left pixel is `corner`.
    Rect UvOf(Vector2Int corner, Vector2Int size) const;
    /// Returns a number that increases with each `SetPixels`.
    size_t Version() const { return changes.size(); }
    std::span<const PixelBlock> ChangesSince(size_t version) const { return std::span(changes).subspan(version); }

    /// Whether the texture can be rasterised at any size. Such a texture is only rasterised when it is drawn.
    virtual bool IsRasterisedOnDemand() const { return false; }
    /// Returns the pixels of a texture that is rasterised on demand, at its own size multiplied by the scale. Can be
    /// called on any thread.
    virtual Bitmap Rasterise(float /*scale*/) const { return bitmap; }

private:
    Bitmap bitmap;
    std::vector<PixelBlock> changes;
};

} // namespace Engine
