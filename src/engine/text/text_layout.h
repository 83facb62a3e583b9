#pragma once

#include "engine/math/rect.h"
#include "engine/text/shaped_text.h"

namespace Engine {

/// Defines how text is shown that doesn't fit into its bounds: it extends beyond them, is cut off, or is cut off with
/// "…". The first line is always shown, even if it is too high.
NAMED_ENUM(TextOverflow, Overflow, Truncate, Ellipsis);

struct TextLayoutSettings {
    bool operator==(const TextLayoutSettings&) const = default;

    Rect bounds;
    float fontSize = 28;
    /// The position of the text in its bounds. (0, 0) is the bottom left, and (1, 1) is the top right.
    Vector2 alignment{0, 1};
    bool wraps = true;
    TextOverflow overflow = TextOverflow::Overflow;
};

/// A line with the characters from `start` up to `end`. The spaces or the line feed between two lines belong to the
/// first of them.
struct TextLine {
    float Top() const { return baseline + ascent; }
    float Bottom() const { return baseline - descent; }

    int start = 0;
    int end = 0;
    float left = 0;
    /// The width of the line, without the spaces at which it was wrapped.
    float width = 0;
    float baseline = 0;
    float ascent = 0;
    float descent = 0;
};

/// The positions of the lines and characters of a text, in the same coordinates as `TextLayoutSettings::bounds`. y goes
/// up. Indices count the UTF-16 units of the text without its tags.
class TextLayout {
public:
    /// The position of one UTF-16 unit. If several units form a cluster, the first one has the width of the whole
    /// cluster.
    struct Character {
        float left = 0;
        float right = 0;
        int line = 0;
    };

    /// The "…" after a text that was cut off.
    struct Ellipsis {
        Ref<ShapedText> text;
        /// The index of the character whose style the "…" has.
        int characterWithStyle = 0;
        Vector2 pen;
    };

    /// Returns the size of the whole text. If `settings.wraps` is true, the text is wrapped at the width of the bounds.
    static Vector2 Measure(const ShapedText& text, const TextLayoutSettings& settings);
    /// Reduces `settings.fontSize` until the text fits into the bounds without splitting a word, but not below
    /// `minFontSize`. Returns the resulting size.
    static float FitFontSize(const ShapedText& text, TextLayoutSettings settings, float minFontSize);

    TextLayout(Ref<ShapedText> text, const TextLayoutSettings& settings);

    const ShapedText& Shaped() const { return *text; }
    const TextLayoutSettings& Settings() const { return settings; }
    /// Returns the lines. There is at least one.
    const std::vector<TextLine>& Lines() const { return lines; }
    /// Returns the characters that were not cut off.
    const std::vector<Character>& Characters() const { return placedCharacters; }
    int CharacterCount() const { return static_cast<int>(placedCharacters.size()); }
    bool IsTruncated() const { return CharacterCount() < text->Length(); }
    const std::optional<Ellipsis>& GetEllipsis() const { return ellipsis; }
    float FontSizeAt(int index) const;

    /// Returns a box with the width of the character and the height of its line.
    Rect CharacterBox(int index) const;
    /// Returns the boxes of the characters from `start` up to `end`, with one box for each line.
    std::vector<Rect> BoxesOf(int start, int end) const;

    /// Returns all links of the text, including those that were cut off.
    const std::vector<TextLink>& Links() const { return text->Links(); }
    std::optional<TextLink> LinkAt(Vector2 point) const;

    // The index of a caret is the index of the character after it. At the end of the text, it is `CharacterCount()`.

    int LineOfCaret(int caret) const;
    /// Returns a box with the height of the caret's line and a width of 0.
    Rect CaretBox(int caret) const;
    int CaretNearest(Vector2 point) const;

private:
    void CutOverflow();
    void AddEllipsis();
    void PlaceLines();

    Ref<ShapedText> text;
    TextLayoutSettings settings;
    std::vector<TextLine> lines;
    std::vector<Character> placedCharacters;
    std::optional<Ellipsis> ellipsis;
};

} // namespace Engine
