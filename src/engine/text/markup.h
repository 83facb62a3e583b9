#pragma once

#include "engine/math/color.h"
#include "engine/text/font_family.h"

namespace Engine {

/// What the tags around a character ask for, on top of the settings of its label.
struct TextStyle {
    float SizeFor(float labelSize) const { return labelSize * sizeFactor + sizeOffset; }
    bool operator==(const TextStyle&) const = default;

    FontStyle fontStyle = FontStyle::Normal;
    std::optional<Color> color;
    float sizeFactor = 1;
    float sizeOffset = 0;
};

/// Characters of one style. They reach to the start of the next span.
struct TextSpan {
    int start = 0;
    TextStyle style;
    /// For a sprite, which is one character in a span of its own: the emoji to draw.
    std::u16string emoji;
};

struct TextLink {
    bool operator==(const TextLink&) const = default;

    std::string id;
    int start = 0;
    int length = 0;
};

/// A text without its tags. All indices count its UTF-16 units.
///
///     <b>  <i>  <color=#D63EC6>  <color=red>  <size=16>  <size=80%>  <size=+4>  <link="id">
///     <sprite name="1f600">      an emoji by its code points; see `Emoji::FromName`
///
/// A tag that is never closed holds to the end. Any other tag that makes no sense stays as text.
struct Markup {
    /// What lies beyond is dropped, so that no text, however long, stalls a frame.
    static constexpr int maxLength = 16'384;
    /// As much of a source as is read.
    static constexpr size_t maxSourceBytes = 4 * maxLength;

    static Markup Parse(std::string_view source);
    /// Reads no tags.
    static Markup Plain(std::string_view source);

    std::u16string units;
    /// Never empty; the first starts at 0.
    std::vector<TextSpan> spans{1};
    std::vector<TextLink> links;
};

} // namespace Engine
