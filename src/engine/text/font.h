#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"

#include <filesystem>
#include <memory>
#include <vector>

namespace Engine {

/// A glyph that shaping chose. Lengths are in ems.
struct FontGlyph {
    uint32_t id = 0;
    /// The first UTF-16 unit of the cluster that it belongs to.
    int cluster = 0;
    float advance = 0;
    Vector2 offset;
};

/// The picture of a glyph, top row first. It is white unless its font has colours.
struct GlyphBitmap {
    Vector2Int size;
    /// From the pen to the top left corner, with y upward.
    Vector2Int bearing;
    std::vector<Color32> pixels;
};

/// One font file, of outlines or of colour pictures. Main thread only, but for `Rasterise`.
class Font {
public:
    /// Null when the file is missing or is no font.
    static std::unique_ptr<Font> Open(const std::filesystem::path& file);
    ~Font();

    bool HasColors() const;
    bool HasCharacter(char32_t codePoint) const;

    /// How far a line reaches above and below its baseline, in ems. Both are positive.
    float Ascent() const;
    float Descent() const;

    /// Left to right, for a text in one script.
    std::vector<FontGlyph> Shape(std::u16string_view units) const;

    /// With `emPixels` to the em, and moved right by `shift`, a part of a pixel. Empty for a blank glyph.
    GlyphBitmap Rasterise(uint32_t glyph, float emPixels, float shift = 0) const;

private:
    struct Faces;

    explicit Font(std::unique_ptr<Faces> faces);

    std::unique_ptr<Faces> faces;
};

} // namespace Engine
