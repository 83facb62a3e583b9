#pragma once

#include "engine/render/texture.h"

#include <unordered_map>

namespace Engine {

class Font;

/// Contains pictures of glyphs, which are packed into textures called pages. Each glyph is drawn when it is first
/// needed, at the size that it has on the screen.
///
/// When there are too many pages, the atlas starts again with a new one. The old pages stay unchanged for the meshes
/// that still use them.
class GlyphAtlas {
public:
    /// The number of positions within a pixel at which a glyph can start. This keeps the letters of small text evenly
    /// spaced.
    static constexpr int subpixelSteps = 4;
    /// The largest font size at which glyphs are drawn, in pixels. The glyphs of larger text are stretched.
    static constexpr float largestEmPixels = 256;

    struct Entry {
        /// The texture that contains the glyph. Null if the glyph is blank, or too wide for a page.
        Ref<Texture> page;
        Rect uv;
        /// The area of the glyph in pixels, relative to the point on the baseline where it starts.
        Rect box;
    };

    static GlyphAtlas& Shared();

    /// Returns the picture of a glyph, and draws it first if necessary. The reference is only valid until `Find` is
    /// called again.
    const Entry& Find(const Font& font, uint32_t glyph, float emPixels, int subpixelStep);

private:
    struct Key {
        bool operator==(const Key&) const = default;

        const Font* font;
        uint32_t glyph;
        int sizeInQuarterPixels;
        int subpixelStep;
    };

    struct KeyHash {
        size_t operator()(const Key& key) const;
    };

    Entry Draw(const Key& key);
    Vector2Int Allocate(Vector2Int size);
    void StartPage(int height);

    std::unordered_map<Key, Entry, KeyHash> entries;
    Ref<Texture> page;
    int pageCount = 0;
    /// The position for the next glyph. A page is filled row by row, and each row is as high as its highest glyph.
    Vector2Int cursor;
    int rowHeight = 0;
};

} // namespace Engine
