#include "engine/text/text_mesh.h"

#include "engine/render/mesh_builder.h"
#include "engine/text/font.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

/// The largest font size, in pixels, at which letters can start at a fraction of a pixel. In larger text, nobody
/// notices if a letter is half a pixel off.
constexpr float largestSteppedEmPixels = 32;

class GlyphWriter {
public:
    GlyphWriter(MeshBuilder& mesh, const TextLayout& layout, const TextMeshSettings& settings)
        : mesh(mesh), layout(layout), settings(settings) {}

    void Add(const ShapedText::Glyph& glyph, Vector2 pen, int characterWithStyle) {
        const float fontSize = layout.FontSizeAt(characterWithStyle);
        const float scale = std::min(settings.pixelsPerUnit, GlyphAtlas::largestEmPixels / fontSize);
        const float emPixels = fontSize * scale;
        const bool hasColors = glyph.font->HasColors();
        const int allowedSteps = hasColors || emPixels > largestSteppedEmPixels ? 1 : GlyphAtlas::subpixelSteps;

        // The quad is placed relative to a whole pixel, the `origin`. `subpixelStep` says how far to the right
        // of it the glyph begins, in steps of 1 / `subpixelSteps` pixels.
        const Vector2 exact = (pen + glyph.offset * fontSize) * scale;
        const float roundedX = std::floor(exact.x * allowedSteps + 0.5f) / allowedSteps;
        const Vector2 origin{std::floor(roundedX), std::floor(exact.y + 0.5f)};
        const int subpixelStep = SaturatingCast<int>((roundedX - origin.x) * GlyphAtlas::subpixelSteps);
        const GlyphAtlas::Entry& entry = GlyphAtlas::Shared().Find(*glyph.font, glyph.id, emPixels, subpixelStep);
        if (!entry.page)
            return;
        mesh.UseTexture(entry.page);
        mesh.AddQuad(Rect::FromMinMax((origin + entry.box.Min()) / scale, (origin + entry.box.Max()) / scale),
                     hasColors ? pictureColor : ColorAt(characterWithStyle), entry.uv);
    }

private:
    Color32 ColorAt(int index) const {
        const std::optional<Color>& tagged = layout.Shaped().StyleAt(index).color;
        return tagged ? Color32::From(tagged->WithAlpha(tagged->a * settings.color.a)) : plainColor;
    }

    MeshBuilder& mesh;
    const TextLayout& layout;
    const TextMeshSettings& settings;
    const Color32 plainColor = Color32::From(settings.color);
    const Color32 pictureColor{255, 255, 255, plainColor.a};
};

} // namespace

void AddTextToMesh(MeshBuilder& mesh, const TextLayout& layout, const TextMeshSettings& settings) {
    GlyphWriter writer(mesh, layout, settings);
    const int visibleCount = std::min(layout.CharacterCount(), settings.visibleCharacters);
    for (const ShapedText::Glyph& glyph : layout.Shaped().Glyphs()) {
        if (glyph.character >= visibleCount)
            break;
        const TextLayout::Character& character = layout.Characters()[glyph.character];
        writer.Add(glyph, {character.left, layout.Lines()[character.line].baseline},
                   /*characterWithStyle=*/glyph.character);
    }
    const std::optional<TextLayout::Ellipsis>& ellipsis = layout.GetEllipsis();
    // The ellipsis counts as one more character.
    const bool isEllipsisVisible = ellipsis && settings.visibleCharacters > layout.CharacterCount();
    if (isEllipsisVisible)
        writer.Add(ellipsis->text->Glyphs().at(0), ellipsis->pen, ellipsis->characterWithStyle);
}

} // namespace Engine
