#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"

#include <filesystem>
#include <memory>
#include <vector>

namespace Engine {

/// One glyph of a text, with its place. Lengths are in ems, which are multiples of the font size.
struct FontGlyph {
    uint32_t id = 0;
    /// The index of the first UTF-16 unit that the glyph stands for.
    int cluster = 0;
    float advance = 0;
    Vector2 offset;
};

/// The picture of a glyph, row by row from the top. It is white, unless the font has colours.
struct GlyphBitmap {
    Vector2Int size;
    /// The position of the top left corner, in pixels relative to the point on the baseline where the glyph starts. y
    /// goes up.
    Vector2Int bearing;
    std::vector<Color32> pixels;
};

/// One font file, which contains either outlines or colour pictures. Only `Rasterise` may be used outside of the main
/// thread.
class Font {
public:
    /// Opens a font file. Returns null if the file is missing or isn't a font.
    static std::unique_ptr<Font> Open(const std::filesystem::path& file);
    ~Font();

    bool HasColors() const;
    bool HasCharacter(char32_t codePoint) const;

    /// This and the next function return how far a line extends above and below its baseline, in ems. Both values are
    /// positive.
    float Ascent() const;
    float Descent() const;

    /// Converts a text into glyphs, from left to right. The whole text must be in one script.
    std::vector<FontGlyph> Shape(std::u16string_view units) const;

    /// Draws a glyph at a font size of `emPixels`. `shift` moves the glyph to the right by a fraction of a pixel, but
    /// doesn't affect colour pictures, such as emojis. The result is empty if the glyph is blank.
    GlyphBitmap Rasterise(uint32_t glyph, float emPixels, float shift = 0) const;

private:
    struct Faces;

    explicit Font(std::unique_ptr<Faces> faces);

    std::unique_ptr<Faces> faces;
};

} // namespace Engine
