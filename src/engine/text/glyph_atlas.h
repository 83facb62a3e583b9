#pragma once

#include "engine/render/texture.h"

#include <unordered_map>

namespace Engine {

class Font;

/// The pictures of glyphs, drawn on first use at the size they have on the screen and packed into pages.
/// A page never changes under a mesh: when there are too many, the atlas starts afresh and leaves
/// the old ones to the meshes that still use them.
class GlyphAtlas {
public:
    /// How many places within a pixel a letter can start at, which keeps small text evenly spaced.
    static constexpr int phases = 4;
    /// Larger text is stretched from this size.
    static constexpr float largestEmPixels = 256;

    struct Entry {
        /// Null for a blank glyph.
        Ref<Texture> page;
        Rect uv;
        /// In pixels from the pen.
        Rect box;
    };

    static GlyphAtlas& Shared();

    /// Valid until the next call.
    const Entry& Find(const Font& font, uint32_t glyph, float emPixels, int phase);

private:
    struct Key {
        bool operator==(const Key&) const = default;

        const Font* font;
        uint32_t glyph;
        int quarterPixels;
        int phase;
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
    /// A page fills in rows, each as tall as its tallest picture.
    Vector2Int cursor;
    int rowHeight = 0;
};

} // namespace Engine
