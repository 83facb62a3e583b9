#pragma once

#include "runtime/enum_names.h"

#include <array>

namespace Engine {

class Font;

NAMED_ENUM(FontStyle, Normal = 0, Bold = 1, Italic = 2, BoldItalic = 3);

constexpr FontStyle operator|(FontStyle a, FontStyle b) {
    return static_cast<FontStyle>(static_cast<int>(a) | static_cast<int>(b));
}

/// The four styles of a typeface, and the fonts that stand in for the characters it lacks.
/// Families and their fonts last as long as the program.
class FontFamily {
public:
    static constexpr std::string_view defaultName = "Inter";

    /// By the stem of its files, as in "Inter-Regular.otf" and "Inter-Bold.otf". A family that is
    /// not installed is logged once and gives the default one. Throws `IoError` when there is no font at all.
    static const FontFamily& Find(std::string_view name);
    static const FontFamily& Default();

    /// Null when it is not installed.
    static const Font* EmojiFont();

    /// Throws `IoError` when a font is missing without which no screen can load, and says where to get it.
    static void RequireInstalled();

    /// The regular font for a style that the family lacks.
    const Font& Styled(FontStyle style) const;

    /// The font that draws a grapheme best. When none has it, the family's own, which draws a box.
    const Font& FontFor(std::u16string_view grapheme, FontStyle style) const;

private:
    static const FontFamily* TryFind(std::string_view name);
    static const std::vector<const FontFamily*>& Fallbacks();

    std::array<const Font*, 4> fonts{};
};

} // namespace Engine
