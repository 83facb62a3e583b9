#include "engine/text/shaped_text.h"

#include "engine/text/font.h"
#include "engine/text/segmentation.h"
#include "runtime/unicode.h"

#include <unordered_map>

namespace Engine {
namespace {

/// Returns the width in ems of a character that isn't passed to a font, such as a tab. Returns null for any other
/// character.
std::optional<float> AdvanceWithoutFont(char32_t codePoint) {
    // This invisible character reserves space in a text for a picture that is placed over it, such as an emoji.
    constexpr char32_t filler = 0x3164;
    constexpr float pictureWidth = 1.15f;
    if (codePoint == '\t' || codePoint == filler)
        return pictureWidth;
    const bool isControl = codePoint < 0x20 || (codePoint >= 0x7F && codePoint < 0xA0);
    // Invisible characters, such as soft hyphens, get the width 0. They aren't passed to a font, because a long row of
    // them would be slow to shape.
    return isControl || IsInvisible(codePoint) ? std::optional(0.0f) : std::nullopt;
}

/// Caches texts in two generations. When the young generation is full, it becomes the old one, and the former old one
/// is deleted. A text that is used again goes back to the young generation, so it stays in the cache.
class ShapingCache {
public:
    struct Key {
        bool operator==(const Key&) const = default;

        std::string source;
        const FontFamily* family;
        FontStyle style;
        bool readsTags;
    };

    Ref<ShapedText> Get(Key key) {
        if (const auto found = young.find(key); found != young.end())
            return found->second;
        const auto aged = old.find(key);
        const Ref<ShapedText> shaped = aged != old.end() ? aged->second : Shape(key);
        youngWeight += key.source.size() + entryWeight;
        young.emplace(std::move(key), shaped);
        if (youngWeight > generationWeight) {
            old = std::exchange(young, {});
            youngWeight = 0;
        }
        return shaped;
    }

private:
    // The cache consists of two generations of texts, and `generationWeight` is the maximum size of each. A text counts
    // as its length in bytes plus `entryWeight`, so there is room for about 4,000 short labels in each.
    static constexpr size_t entryWeight = 16;
    static constexpr size_t generationWeight = 128 * 1024;

    struct KeyHash {
        size_t operator()(const Key& key) const { return std::hash<std::string>()(key.source); }
    };

    static Ref<ShapedText> Shape(const Key& key) {
        return New<ShapedText>(key.readsTags ? Markup::Parse(key.source) : Markup::Plain(key.source), *key.family,
                               key.style);
    }

    std::unordered_map<Key, Ref<ShapedText>, KeyHash> young;
    std::unordered_map<Key, Ref<ShapedText>, KeyHash> old;
    size_t youngWeight = 0;
};

} // namespace

Ref<ShapedText> ShapedText::Of(std::string_view source, const FontFamily& family, FontStyle style, bool readsTags) {
    static ShapingCache cache;
    return cache.Get({std::string(source.substr(0, Markup::maxSourceBytes)), &family, style, readsTags});
}

ShapedText::ShapedText(Markup parsed, const FontFamily& family, FontStyle style)
    : markup(std::move(parsed)), family(family), style(style), characters(markup.units.size()) {
    glyphs.reserve(characters.size());
    for (size_t i = 0; i < markup.spans.size(); ++i) {
        const TextSpan& span = markup.spans[i];
        const int end = i + 1 < markup.spans.size() ? markup.spans[i + 1].start : Length();
        for (int index = span.start; index < end; ++index)
            characters[index] = {.span = static_cast<uint16_t>(i), .isSpace = IsWhiteSpace(markup.units[index])};
        if (span.emoji.empty())
            ShapeSpan(span.start, end, style | span.style.fontStyle);
        else
            ShapeSprite(span.start, span.emoji);
    }
}

Ref<ShapedText> ShapedText::EllipsisAt(int index) const {
    return Of("…", family, style | StyleAt(index).fontStyle);
}

bool ShapedText::CanBreakBefore(int index) const {
    if (lineBreaks.empty())
        lineBreaks = FindLineBreaks(markup.units);
    return lineBreaks[index] && characters[index].startsCluster;
}

void ShapedText::ShapeSpan(int start, int end, FontStyle spanStyle) {
    const std::u16string_view units = markup.units;
    const Font* runFont = nullptr;
    int runScript = 0;
    int runStart = start;
    int index = start;
    const auto finishRun = [&] {
        if (runFont)
            ShapeRun(runStart, units.substr(runStart, index - runStart), *runFont);
        runStart = index;
        runScript = 0;
    };

    for (const std::u16string_view grapheme : SplitGraphemes(units.substr(start, end - start))) {
        const char32_t first = FirstCodePoint(grapheme);
        // Set for characters that aren't passed to a font, such as tabs.
        const std::optional<float> advanceWithoutFont = AdvanceWithoutFont(first);
        const Font* font = advanceWithoutFont ? nullptr : &family.FontFor(grapheme, spanStyle);
        const int script = ScriptOf(first);
        // The script is 0 for characters that don't belong to one script, such as spaces. They fit into a run of any
        // script.
        const bool hasOtherScript = script && runScript && script != runScript;
        if (font != runFont || hasOtherScript)
            finishRun();
        runFont = font;
        runScript = script ? script : runScript;
        if (advanceWithoutFont) {
            characters[index].advance = *advanceWithoutFont;
            characters[index].startsCluster = true;
        }
        index += static_cast<int>(grapheme.size());
    }
    finishRun();
}

void ShapedText::ShapeRun(int start, std::u16string_view run, const Font& font) {
    for (const FontGlyph& glyph : font.Shape(run)) {
        Character& character = characters[start + glyph.cluster];
        // If a character consists of several glyphs, `glyph.offset` doesn't include the advance of the previous ones.
        if (!character.isSpace)
            glyphs.push_back({&font, glyph.id, start + glyph.cluster, glyph.offset + Vector2{character.advance, 0}});
        character.advance += glyph.advance;
        character.startsCluster = true;
    }
}

void ShapedText::ShapeSprite(int index, std::u16string_view emoji) {
    const Font* font = FontFamily::EmojiFont();
    const FontGlyph glyph = font->Shape(emoji).at(0);
    glyphs.push_back({font, glyph.id, index, glyph.offset});
    characters[index].advance = glyph.advance;
    characters[index].startsCluster = true;
}

} // namespace Engine
