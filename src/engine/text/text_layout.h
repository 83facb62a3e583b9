#pragma once

#include "engine/math/rect.h"
#include "engine/text/shaped_text.h"

namespace Engine {

/// What becomes of text that does not fit: it spills out, is cut off, or is cut off with "…".
/// The first line is always kept.
NAMED_ENUM(TextOverflow, Overflow, Truncate, Ellipsis);

struct TextLayoutSettings {
    bool operator==(const TextLayoutSettings&) const = default;

    Rect bounds;
    float fontSize = 28;
    /// Where the text sits in its bounds: (0, 0) at the bottom left, (1, 1) at the top right.
    Vector2 alignment{0, 1};
    bool wraps = true;
    TextOverflow overflow = TextOverflow::Overflow;
};

/// The characters from `start` up to `end`, with the space or line feed that ends the line.
struct TextLine {
    float Top() const { return baseline + ascent; }
    float Bottom() const { return baseline - descent; }

    int start = 0;
    int end = 0;
    float left = 0;
    /// Without the spaces at which it was wrapped.
    float width = 0;
    float baseline = 0;
    float ascent = 0;
    float descent = 0;
};

/// Where each character of a text lies, in the space of the bounds, with y upward.
/// Indices count the UTF-16 units of the text without its tags.
class TextLayout {
public:
    /// Of the units of one cluster, the first has the whole width.
    struct Character {
        float left = 0;
        float right = 0;
        int line = 0;
    };

    /// The "…" after a text that was cut off.
    struct Ellipsis {
        Ref<ShapedText> text;
        /// The character whose style it takes.
        int styledAs = 0;
        Vector2 pen;
    };

    /// The size that all of the text takes when it is wrapped, if at all, at the width of the bounds.
    static Vector2 Measure(const ShapedText& text, const TextLayoutSettings& settings);
    /// The largest font size, down to `least`, at which the text fits the bounds without splitting a word.
    static float FitFontSize(const ShapedText& text, TextLayoutSettings settings, float least);

    TextLayout(Ref<ShapedText> text, const TextLayoutSettings& settings);

    const ShapedText& Shaped() const { return *text; }
    const TextLayoutSettings& Settings() const { return settings; }
    /// Never empty.
    const std::vector<TextLine>& Lines() const { return lines; }
    /// Those that were not cut off.
    const std::vector<Character>& Characters() const { return characters; }
    int CharacterCount() const { return static_cast<int>(characters.size()); }
    bool IsTruncated() const { return CharacterCount() < text->Length(); }
    const std::optional<Ellipsis>& GetEllipsis() const { return ellipsis; }
    float FontSizeAt(int index) const;

    /// As wide as the character's advance and as tall as its line.
    Rect CharacterBox(int index) const;
    /// One box for each line that the characters from `start` up to `end` touch.
    std::vector<Rect> BoxesOf(int start, int end) const;

    /// Also those that were cut off.
    const std::vector<TextLink>& Links() const { return text->Links(); }
    std::optional<TextLink> LinkAt(Vector2 point) const;

    // A caret stands before the character of its index; `CharacterCount()` is the end of the text.

    int LineOfCaret(int caret) const;
    /// Of no width.
    Rect CaretBox(int caret) const;
    int CaretNearest(Vector2 point) const;

private:
    void CutOverflow();
    void AddEllipsis();
    void PlaceLines();

    Ref<ShapedText> text;
    TextLayoutSettings settings;
    std::vector<TextLine> lines;
    std::vector<Character> characters;
    std::optional<Ellipsis> ellipsis;
};

} // namespace Engine
