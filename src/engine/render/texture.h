#pragma once

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "runtime/ref.h"

#include <span>
#include <vector>

namespace Engine {

/// Pixels in rows from the top, with straight alpha.
struct Bitmap {
    Color32 At(int x, int y) const { return pixels.at(static_cast<size_t>(y) * size.x + x); }

    Vector2Int size;
    std::vector<Color32> pixels;
};

/// A part of a bitmap, from its top left pixel.
struct PixelBlock {
    Vector2Int corner;
    Vector2Int size;
};

/// A picture that meshes refer to. Its coordinates run from (0, 0) at the bottom left to (1, 1).
class Texture : public Asset {
public:
    /// Transparent white by default, so that filtering darkens no edge.
    explicit Texture(Vector2Int size, Color32 fill = {255, 255, 255, 0});
    explicit Texture(Bitmap bitmap);

    Vector2Int Size() const { return bitmap.size; }
    int Width() const { return Size().x; }
    int Height() const { return Size().y; }
    /// A scalable one has none of its own.
    const Bitmap& Pixels() const { return bitmap; }

    /// Replaces a block whose top left pixel is `corner`; throws `ArgumentError` when it does not fit.
    void SetPixels(Vector2Int corner, Vector2Int size, std::span<const Color32> pixels);
    /// The texture coordinates of such a block.
    Rect UvOf(Vector2Int corner, Vector2Int size) const;
    /// Rises with each `SetPixels`.
    size_t Version() const { return changes.size(); }
    std::span<const PixelBlock> ChangesSince(size_t version) const { return std::span(changes).subspan(version); }

    /// Whether it is a drawing that is sharp at any size, and made into pixels only when it is drawn.
    virtual bool IsScalable() const { return false; }
    /// A scalable one at a multiple of its size. On any thread.
    virtual Bitmap Rasterise(float /*scale*/) const { return bitmap; }

private:
    Bitmap bitmap;
    std::vector<PixelBlock> changes;
};

} // namespace Engine
