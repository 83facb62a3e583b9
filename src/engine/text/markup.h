#pragma once

#include "engine/math/color.h"
#include "engine/text/font_family.h"

namespace Engine {

/// The changes that tags make to the label's own style.
struct TextStyle {
    float SizeFor(float labelSize) const { return labelSize * sizeFactor + sizeOffset; }
    bool operator==(const TextStyle&) const = default;

    FontStyle fontStyle = FontStyle::Normal;
    std::optional<Color> color;
    float sizeFactor = 1;
    float sizeOffset = 0;
};

/// Characters with the same style. The span ends where the next one starts.
struct TextSpan {
    int start = 0;
    TextStyle style;
    /// The emoji to draw if the span stands for a `<sprite>` tag. It counts as one character, and has a span of its
    /// own.
    std::u16string emoji;
};

struct TextLink {
    bool operator==(const TextLink&) const = default;

    std::string id;
    int start = 0;
    int length = 0;
};

/// A text after its tags were removed, with the styles and links that they have set. All indices count the UTF-16 units
/// of this text. These are the possible tags:
///
///     <b>  <i>  <color=#D63EC6>  <color=red>  <size=16>  <size=80%>  <size=+4>  <link="id">
///     <sprite name="1f600">      an emoji by its code points; see `Emoji::FromName`
///
/// A tag that is never closed applies until the end of the text. Unknown and invalid tags are shown as text.
struct Markup {
    /// The maximum length of a text. The rest is dropped, because a very long text would delay the frame.
    static constexpr int maxLength = 16'384;
    /// The maximum number of bytes that are parsed.
    static constexpr size_t maxSourceBytes = 4 * maxLength;

    static Markup Parse(std::string_view source);
    /// Returns the text without interpreting its tags, which are then shown as text.
    static Markup Plain(std::string_view source);

    std::u16string units;
    /// The spans of the text. There is at least one, and the first one starts at 0.
    std::vector<TextSpan> spans{1};
    std::vector<TextLink> links;
};

} // namespace Engine
