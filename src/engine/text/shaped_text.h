#pragma once

#include "engine/math/vector.h"
#include "engine/text/markup.h"
#include "runtime/ref.h"

namespace Engine {

/// A text as glyphs, which holds for any size and any width. Lengths are in ems. Never changes.
class ShapedText final : public Object {
public:
    /// One for each UTF-16 unit. The first unit of a cluster has the whole cluster's advance.
    struct Character {
        float advance = 0;
        uint16_t span = 0;
        bool startsCluster = false;
        bool isSpace = false;
    };

    /// In the order of their characters. White space has none.
    struct Glyph {
        const Font* font = nullptr;
        uint32_t id = 0;
        int character = 0;
        /// From the pen position of its character.
        Vector2 offset;
    };

    /// Remembers the texts of late, since a list shows the same ones again and again.
    static Ref<ShapedText> Of(std::string_view source, const FontFamily& family = FontFamily::Default(),
                              FontStyle style = FontStyle::Normal, bool readsTags = true);

    ShapedText(Markup markup, const FontFamily& family, FontStyle style);

    int Length() const { return static_cast<int>(characters.size()); }
    const std::u16string& Units() const { return markup.units; }
    const std::vector<TextLink>& Links() const { return markup.links; }
    const std::vector<Character>& Characters() const { return characters; }
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    const TextStyle& StyleAt(int index) const { return markup.spans[characters[index].span].style; }

    /// Gives every line its height, so that an emoji or a foreign letter does not move the lines apart.
    const Font& MainFont() const { return family.Styled(FontStyle::Normal); }
    /// A "…" that matches the character at `index`.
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
    /// Found on first use; most labels never wrap.
    mutable std::vector<bool> lineBreaks;
};

} // namespace Engine
