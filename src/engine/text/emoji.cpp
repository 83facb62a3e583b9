#include "engine/text/emoji.h"

#include "engine/text/font.h"
#include "engine/text/font_family.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

#include <charconv>

namespace Engine {
namespace {

std::optional<uint32_t> GlyphOf(std::string_view text) {
    const Font* font = FontFamily::EmojiFont();
    // The font also has the space and the bare digits of its keycaps, which are no emoji.
    if (!font || text.size() < 2)
        return std::nullopt;
    const std::vector<FontGlyph> glyphs = font->Shape(ToUtf16(text));
    return glyphs.size() == 1 && glyphs[0].id != 0 ? std::optional(glyphs[0].id) : std::nullopt;
}

} // namespace

bool Emoji::Exists(std::string_view text) {
    return GlyphOf(text).has_value();
}

std::optional<std::string> Emoji::FromName(std::string_view name) {
    constexpr uint32_t lastCodePoint = 0x10FFFF;
    std::string text;
    for (const std::string& digits : Split(name, "-")) {
        uint32_t codePoint = 0;
        const char* end = digits.data() + digits.size();
        if (std::from_chars(digits.data(), end, codePoint, 16).ptr != end || !codePoint || codePoint > lastCodePoint)
            return std::nullopt;
        AppendUtf8(text, codePoint);
    }
    return Exists(text) ? std::optional(text) : std::nullopt;
}

} // namespace Engine
