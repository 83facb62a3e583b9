#pragma once

#include "engine/math/vector.h"
#include "engine/text/markup.h"
#include "runtime/ref.h"

namespace Engine {

/// A text that was converted to glyphs. Its lengths are in ems, so it can be drawn at any font size. It never changes.
class ShapedText final : public Object {
public:
    /// Describes one UTF-16 unit. If several units form a cluster, the first one has the width of the whole cluster.
    struct Character {
        float advance = 0;
        uint16_t span = 0;
        bool startsCluster = false;
        bool isSpace = false;
    };

    /// A glyph and its place. White space has no glyphs. The glyphs of a text are sorted by `character`.
    struct Glyph {
        const Font* font = nullptr;
        uint32_t id = 0;
        int character = 0;
        /// The glyph's position, relative to the point on the baseline where its character starts.
        Vector2 offset;
    };

    /// Returns the glyphs of a text. Recently used texts come from a cache.
    static Ref<ShapedText> Of(std::string_view source, const FontFamily& family = FontFamily::Default(),
                              FontStyle style = FontStyle::Normal, bool readsTags = true);

    ShapedText(Markup markup, const FontFamily& family, FontStyle style);

    int Length() const { return static_cast<int>(characters.size()); }
    const std::u16string& Units() const { return markup.units; }
    const std::vector<TextLink>& Links() const { return markup.links; }
    const std::vector<Character>& Characters() const { return characters; }
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    const TextStyle& StyleAt(int index) const { return markup.spans[characters[index].span].style; }

    /// Returns the font that determines the height of each line. Emoji and foreign letters have other fonts, but don't
    /// change the line spacing.
    const Font& MainFont() const { return family.Styled(FontStyle::Normal); }
    /// Returns a "…" in the font style of the character at `index`.
    Ref<ShapedText> EllipsisAt(int index) const;

    /// Whether a wrapped line may start at `index`.
    bool CanBreakBefore(int index) const;

private:
    void ShapeSpan(int start, int end, FontStyle spanStyle);
    void ShapeRun(int start, std::u16string_view run, const Font& font);
    void ShapeSprite(int index, std::u16string_view emoji);

    Markup markup;
    const FontFamily& family;
    FontStyle style;
    std::vector<Character> characters;
    std::vector<Glyph> glyphs;
    /// Whether a line may start at each character. This is only calculated when it is needed, because most labels never
    /// wrap.
    mutable std::vector<bool> lineBreaks;
};

} // namespace Engine
