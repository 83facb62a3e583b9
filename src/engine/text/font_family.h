#pragma once

#include "runtime/enum_names.h"

#include <array>

namespace Engine {

class Font;

NAMED_ENUM(FontStyle, Normal = 0, Bold = 1, Italic = 2, BoldItalic = 3);

constexpr FontStyle operator|(FontStyle a, FontStyle b) {
    return static_cast<FontStyle>(static_cast<int>(a) | static_cast<int>(b));
}

/// A typeface with its four styles. It also finds other fonts for characters that the typeface lacks. Families and
/// fonts exist until the program ends.
class FontFamily {
public:
    static constexpr std::string_view defaultName = "Inter";

    /// Finds a family by the start of its file names, such as "Inter" for "Inter-Regular.otf" and "Inter-Bold.otf". If
    /// the family isn't installed, logs a warning once and returns the default family. Throws `IoError` if no font for
    /// text is installed.
    static const FontFamily& Find(std::string_view name);
    static const FontFamily& Default();

    /// Returns the colour emoji font, or null if it isn't installed.
    static const Font* EmojiFont();

    /// Throws `IoError` if there is no font for text, or none for emoji. The message says how to install it.
    static void RequireInstalled();

    /// Returns the font for a style. If the family lacks that style, returns the regular font.
    const Font& Styled(FontStyle style) const;

    /// Returns the font that should draw a grapheme, which is what readers see as one character. If no font contains
    /// it, returns the font of this family, which draws a box instead.
    const Font& FontFor(std::u16string_view grapheme, FontStyle style) const;

private:
    static const FontFamily* TryFind(std::string_view name);
    static const std::vector<const FontFamily*>& Fallbacks();

    std::array<const Font*, 4> fonts{};
};

} // namespace Engine
