#include "engine/text/emoji.h"

#include "engine/render/sprite.h"
#include "engine/text/font.h"
#include "engine/text/font_family.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

#include <charconv>

namespace Engine {
namespace {

std::optional<uint32_t> FindEmojiGlyph(std::string_view text) {
    constexpr uint32_t missingGlyph = 0;
    const Font* font = FontFamily::EmojiFont();
    // Skip single ASCII characters, which have only one byte. The font has glyphs for some of them, such as digits, but
    // they aren't emoji.
    if (!font || text.size() < 2)
        return std::nullopt;
    const std::vector<FontGlyph> glyphs = font->Shape(ToUtf16(text));
    const bool isOneEmoji = glyphs.size() == 1 && glyphs[0].id != missingGlyph;
    return isOneEmoji ? std::optional(glyphs[0].id) : std::nullopt;
}

class EmojiTexture final : public Texture {
public:
    explicit EmojiTexture(uint32_t glyph) : Texture(Bitmap{.size = {naturalSide, naturalSide}}), glyph(glyph) {}

    bool IsRasterisedOnDemand() const override { return true; }

    Bitmap Rasterise(float scale) const override {
        const GlyphBitmap picture = FontFamily::EmojiFont()->Rasterise(glyph, naturalEmPixels * scale);
        const int side = std::min(picture.size.x, picture.size.y);
        Bitmap square{.size = {side, side}};
        for (int y = 0; y < side; ++y) {
            const auto row = picture.pixels.begin() + y * picture.size.x + (picture.size.x - side) / 2;
            square.pixels.insert(square.pixels.end(), row, row + side);
        }
        return square;
    }

private:
    // At this font size, the pictures in the emoji font are `naturalSide` pixels high. They have empty margins on the
    // left and right, which `Rasterise` cuts off.
    static constexpr float naturalEmPixels = 109;
    static constexpr int naturalSide = 128;

    uint32_t glyph;
};

} // namespace

bool Emoji::Exists(std::string_view text) {
    return FindEmojiGlyph(text).has_value();
}

std::optional<std::string> Emoji::FromName(std::string_view name) {
    constexpr uint32_t lastCodePoint = 0x10FFFF;
    std::string text;
    // The name lists the code points of the emoji in hexadecimal, as in "1f1fa-1f1f8".
    for (const std::string& digits : Split(name, "-")) {
        uint32_t codePoint = 0;
        const char* end = digits.data() + digits.size();
        if (std::from_chars(digits.data(), end, codePoint, 16).ptr != end || !codePoint || codePoint > lastCodePoint)
            return std::nullopt;
        AppendUtf8(text, codePoint);
    }
    return Exists(text) ? std::optional(text) : std::nullopt;
}

Ref<Sprite> Emoji::CreateSprite(const std::string& text) {
    const std::optional<uint32_t> glyph = FindEmojiGlyph(text);
    return glyph ? New<Sprite>(New<EmojiTexture>(*glyph)) : nullptr;
}

} // namespace Engine
