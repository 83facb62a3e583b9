#include "engine/text/text_layout.h"

#include "engine/text/font.h"

#include <algorithm>

namespace Engine {
namespace {

/// A tolerance for rounding errors, so that a text fits into a box that has exactly its measured size.
constexpr float roundingTolerance = 0.01f;

float SizeAt(const ShapedText& text, int index, float fontSize) {
    return std::max(text.StyleAt(index).SizeFor(fontSize), 1.0f);
}

float AdvanceAt(const ShapedText& text, int index, float fontSize) {
    return text.Characters()[index].advance * SizeAt(text, index, fontSize);
}

bool EndsParagraph(const ShapedText& text, const TextLine& line) {
    return line.end > line.start && text.Units()[line.end - 1] == '\n';
}

/// Divides a text into lines. The top of the first line is at y = 0, and the baselines have negative coordinates. All
/// lines start at x = 0.
class LineBreaker {
public:
    LineBreaker(const ShapedText& text, const TextLayoutSettings& settings) : text(text), settings(settings) {
        do
            AddLine(lines.empty() ? 0 : lines.back().end);
        while (lines.back().end < text.Length() || EndsParagraph(text, lines.back()));
    }

    Vector2 Size() const { return {std::ranges::max(lines, {}, &TextLine::width).width, -lines.back().Bottom()}; }

    std::vector<TextLine> lines;
    bool hasSplitWord = false;

private:
    void AddLine(int start) {
        TextLine line{.start = start, .end = FindLineEnd(start)};
        const bool isWrapped = line.end < text.Length() && !EndsParagraph(text, line);
        // The spaces at which a line is wrapped don't count for its width.
        int measuredEnd = line.end;
        while (isWrapped && measuredEnd > start && text.Characters()[measuredEnd - 1].isSpace)
            --measuredEnd;
        float largestFontSize = measuredEnd == start ? settings.fontSize : 0;
        for (int i = start; i < measuredEnd; ++i) {
            line.width += AdvanceAt(text, i, settings.fontSize);
            largestFontSize = std::max(largestFontSize, SizeAt(text, i, settings.fontSize));
        }
        line.ascent = largestFontSize * text.MainFont().Ascent();
        line.descent = largestFontSize * text.MainFont().Descent();
        line.baseline = lines.empty() ? -line.ascent : lines.back().baseline - lines.back().descent - line.ascent;
        lines.push_back(line);
    }

    int FindLineEnd(int start) {
        float width = 0;
        for (int i = start; i < text.Length(); ++i) {
            if (text.Units()[i] == '\n')
                return i + 1;
            width += AdvanceAt(text, i, settings.fontSize);
            const ShapedText::Character& character = text.Characters()[i];
            const bool sticksOut = width > settings.bounds.width + roundingTolerance && !character.isSpace;
            if (settings.wraps && sticksOut && character.startsCluster && i > start)
                return FindBreak(start, i);
        }
        return text.Length();
    }

    int FindBreak(int start, int firstOutside) {
        for (int i = firstOutside; i > start; --i) {
            if (text.CanBreakBefore(i))
                return i;
        }
        hasSplitWord = true;
        return firstOutside;
    }

    const ShapedText& text;
    const TextLayoutSettings& settings;
};

bool Fits(const ShapedText& text, const TextLayoutSettings& settings) {
    const LineBreaker breaker(text, settings);
    const Vector2 spare = settings.bounds.Size() - breaker.Size();
    return !breaker.hasSplitWord && spare.x >= -roundingTolerance && spare.y >= -roundingTolerance;
}

/// Shortens a line to the characters that fit into `room`. Spaces at its end are removed. Clusters aren't split,
/// because only their first character has a width, so the others always fit.
void Shorten(TextLine& line, const ShapedText& text, float fontSize, float room) {
    const int fullEnd = std::exchange(line.end, line.start);
    line.width = 0;
    float pen = 0;
    for (int i = line.start; i < fullEnd; ++i) {
        pen += AdvanceAt(text, i, fontSize);
        if (pen > room + roundingTolerance)
            break;
        if (!text.Characters()[i].isSpace) {
            line.end = i + 1;
            line.width = pen;
        }
    }
}

} // namespace

Vector2 TextLayout::Measure(const ShapedText& text, const TextLayoutSettings& settings) {
    return LineBreaker(text, settings).Size();
}

float TextLayout::FitFontSize(const ShapedText& text, TextLayoutSettings settings, float minFontSize) {
    if (minFontSize >= settings.fontSize || Fits(text, settings))
        return settings.fontSize;
    // Searches by bisection for the largest size that fits. Only whole font sizes are tried, so that labels can share
    // the pictures of their glyphs.
    float fitting = minFontSize;
    float tooLarge = settings.fontSize;
    while (true) {
        settings.fontSize = std::round((fitting + tooLarge) / 2);
        if (!(settings.fontSize > fitting && settings.fontSize < tooLarge))
            return fitting;
        if (Fits(text, settings))
            fitting = settings.fontSize;
        else
            tooLarge = settings.fontSize;
    }
}

TextLayout::TextLayout(Ref<ShapedText> shaped, const TextLayoutSettings& settings)
    : text(std::move(shaped)), settings(settings), lines(LineBreaker(*text, settings).lines) {
    if (settings.overflow != TextOverflow::Overflow && text->Length() > 0)
        CutOverflow();
    PlaceLines();
}

void TextLayout::CutOverflow() {
    const auto isTooWide = [&](const TextLine& line) {
        return !settings.wraps && line.width > settings.bounds.width + roundingTolerance;
    };
    // The lines aren't placed yet. The first one begins at the height 0, and the others are below it.
    const auto isTooLow = [&](const TextLine& line) {
        return -line.Bottom() > settings.bounds.height + roundingTolerance;
    };
    // Removes lines that are too low or come after one that is too wide, but never the first line.
    size_t lineCount = 1;
    while (lineCount < lines.size() && !isTooWide(lines[lineCount - 1]) && !isTooLow(lines[lineCount]))
        ++lineCount;
    lines.resize(lineCount);

    TextLine& last = lines.back();
    if (last.end == text->Length() && !isTooWide(last))
        return;
    Shorten(last, *text, settings.fontSize, settings.bounds.width);
    if (settings.overflow == TextOverflow::Ellipsis)
        AddEllipsis();
}

void TextLayout::AddEllipsis() {
    TextLine& last = lines.back();
    // The ellipsis has the style of this character, even if the character is removed below to make room.
    const int characterWithStyle = std::max(last.end - 1, last.start);
    ellipsis = Ellipsis{.text = text->EllipsisAt(characterWithStyle), .characterWithStyle = characterWithStyle};
    const float width = ellipsis->text->Characters().at(0).advance * FontSizeAt(characterWithStyle);
    Shorten(last, *text, settings.fontSize, settings.bounds.width - width);
    ellipsis->pen.x = last.width;
    last.width += width;
}

void TextLayout::PlaceLines() {
    const Rect& bounds = settings.bounds;
    // Until now, the lines are relative to the top of the text. Since y goes up, the bottom of the text is negative.
    const float textHeight = -lines.back().Bottom();
    const float top = bounds.YMax() - (bounds.height - textHeight) * (1 - settings.alignment.y);
    placedCharacters.reserve(lines.back().end);
    for (int lineNumber = 0; TextLine & line : lines) {
        line.baseline += top;
        line.left = bounds.x + (bounds.width - line.width) * settings.alignment.x;
        float pen = line.left;
        for (int i = line.start; i < line.end; ++i) {
            placedCharacters.push_back({pen, pen + AdvanceAt(*text, i, settings.fontSize), lineNumber});
            pen = placedCharacters.back().right;
        }
        ++lineNumber;
    }
    if (ellipsis)
        ellipsis->pen += {lines.back().left, lines.back().baseline};
}

float TextLayout::FontSizeAt(int index) const {
    return SizeAt(*text, index, settings.fontSize);
}

Rect TextLayout::CharacterBox(int index) const {
    const Character& character = placedCharacters.at(index);
    const TextLine& line = lines[character.line];
    return Rect::FromMinMax({character.left, line.Bottom()}, {character.right, line.Top()});
}

std::vector<Rect> TextLayout::BoxesOf(int start, int end) const {
    std::vector<Rect> boxes;
    end = std::min(end, CharacterCount());
    for (int first = std::max(start, 0); first < end;) {
        const int next = std::min(lines[placedCharacters[first].line].end, end);
        boxes.push_back(Rect::FromMinMax(CharacterBox(first).Min(), CharacterBox(next - 1).Max()));
        first = next;
    }
    return boxes;
}

std::optional<TextLink> TextLayout::LinkAt(Vector2 point) const {
    for (const TextLink& link : Links()) {
        for (const Rect& box : BoxesOf(link.start, link.start + link.length)) {
            if (box.Contains(point))
                return link;
        }
    }
    return std::nullopt;
}

int TextLayout::LineOfCaret(int caret) const {
    return caret < CharacterCount() ? placedCharacters.at(caret).line : static_cast<int>(lines.size()) - 1;
}

Rect TextLayout::CaretBox(int caret) const {
    const TextLine& line = lines[LineOfCaret(caret)];
    float x = line.left;
    if (caret < CharacterCount())
        x = placedCharacters[caret].left;
    else if (line.end > line.start)
        x = placedCharacters.back().right;
    return Rect::FromMinMax({x, line.Bottom()}, {x, line.Top()});
}

int TextLayout::CaretNearest(Vector2 point) const {
    const auto isAbove = [&](const TextLine& line) { return line.Bottom() > point.y; };
    const auto line = std::find_if_not(lines.begin(), lines.end() - 1, isAbove);
    int caret = line->start;
    for (int i = line->start; i < line->end; ++i) {
        if (!text->Characters()[i].startsCluster)
            continue;
        caret = i;
        if (point.x < (placedCharacters[i].left + placedCharacters[i].right) / 2)
            return caret;
    }
    // After the last character of this line, the caret would have the same index as at the start of the next line. So
    // it goes before that character instead.
    return line + 1 == lines.end() ? line->end : caret;
}

} // namespace Engine
