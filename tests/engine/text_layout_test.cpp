/*
 * Checks the way from source text to lines on the screen: markup is parsed into UTF-16 units and
 * styles, the units are shaped with fonts, and the layout breaks, aligns and cuts the lines.
 * `LayOut` and `WidthOf` use the same font size by default, so a test can derive the width of its
 * box from the words that should fit. `LinesOf` turns a layout back into strings to compare.
 */
#include "engine/text/font.h"
#include "engine/text/text_layout.h"
#include "runtime/unicode.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Three emoji held together by zero-width joiners, which count as a single grapheme.
constexpr std::string_view family = "👨\u200D👩\u200D👧";

float WidthOf(std::string_view source, float fontSize = 20) {
    return TextLayout::Measure(*ShapedText::Of(source), {.fontSize = fontSize, .wraps = false}).x;
}

// Overwrites the bounds and the font size of the given settings, so a caller sets only the others.
TextLayout LayOut(std::string_view source, Vector2 size, TextLayoutSettings settings = {}) {
    settings.bounds = Rect::FromMinMax({}, size);
    settings.fontSize = 20;
    return {ShapedText::Of(source), settings};
}

// Keeps the space or newline that ends a line, as both belong to its range. The ellipsis isn't
// among the units of the text, so it is added to the last line by hand.
std::vector<std::string> LinesOf(const TextLayout& layout) {
    std::vector<std::string> lines;
    for (const TextLine& line : layout.Lines())
        lines.push_back(FromUtf16(layout.Shaped().Units().substr(line.start, line.end - line.start)));
    if (layout.GetEllipsis())
        lines.back() += "…";
    return lines;
}

TEST(Markup, TagsNestAndAnUnclosedOneHoldsToTheEnd) {
    const Ref<ShapedText> text =
        ShapedText::Of("a<b><i>b</b><color=red>c<color=#00F>d</color>e</i><size=16>f<size=50%>g<size=+4>h");
    EXPECT_EQ(text->Units(), u"abcdefgh");
    EXPECT_EQ(text->StyleAt(0), TextStyle());
    // `</b>` closes the bold although the italic was opened inside it, so "b" is bold and italic
    // and "c" only italic.
    EXPECT_EQ(text->StyleAt(1).fontStyle, FontStyle::BoldItalic);
    EXPECT_EQ(text->StyleAt(2).fontStyle, FontStyle::Italic);
    EXPECT_EQ(text->StyleAt(3).color, Color::Blue());
    // `</color>` ended only the blue, so the red around it holds to the end.
    EXPECT_EQ(text->StyleAt(7).color, Color::Red());
    // With a base size of 40, 50% gives 20 and +4 gives 44. Both count from the base and not from
    // the size tag before them.
    EXPECT_EQ(text->StyleAt(5).SizeFor(40), 16);
    EXPECT_EQ(text->StyleAt(6).SizeFor(40), 20);
    EXPECT_EQ(text->StyleAt(7).SizeFor(40), 44);
}

TEST(Markup, WhatMakesNoSenseStaysAsText) {
    for (const std::string source : {"1 < 2 > 0", "<b", "</b></link>", "<>", "<blink>", "<color=nope>x", "<size=0>",
                                     "<size=NaN>", "<size=1e9>", "<sprite name=\"41\">", "<sprite name=\"zz\">"})
        EXPECT_EQ(FromUtf16(Markup::Parse(source).units), source);
    // The first `<` starts no tag and the unknown `<y>` stays, while the bold tags around them
    // still work. The byte that isn't UTF-8 becomes the replacement character.
    EXPECT_EQ(Markup::Parse("<<b>x\xFF<y></b>").units, u"<x\uFFFD<y>");
    EXPECT_EQ(Markup::Plain("<b>x</b>").units, u"<b>x</b>");
}

TEST(Markup, OnlyTheStartOfAHugeTextIsLaidOut) {
    // The pieces stand for plain words, tags that never close, real tags, surrogate pairs and line
    // breaks.
    for (const std::string piece : {"word ", "<", "<b>x</b>y", "x😀", "\n"}) {
        std::string huge;
        while (huge.size() < 1'000'000)
            huge += piece;
        const int count = LayOut(huge, {300, 100}).CharacterCount();
        EXPECT_GT(count, 10'000) << piece;
        EXPECT_LE(count, Markup::maxLength) << piece;
    }
}

TEST(Fonts, EachGraphemeFindsAFontThatHasIt) {
    const auto fontOf = [](std::string_view source) {
        const std::vector<ShapedText::Glyph> glyphs = ShapedText::Of(source)->Glyphs();
        EXPECT_EQ(glyphs.size(), 1) << source;
        // Glyph 0 is what a font gives for a character that it lacks.
        EXPECT_NE(glyphs.at(0).id, 0) << source;
        return glyphs.at(0).font;
    };
    // A digit belongs to the text font; only the joined keycap below goes to the emoji font.
    EXPECT_EQ(fontOf("<b>1"), &FontFamily::Default().Styled(FontStyle::Bold));
    EXPECT_NE(fontOf("<b>1"), fontOf("1"));
    EXPECT_NE(fontOf("Ա"), fontOf("A"));
    // A sprite tag names its emoji by code points in hexadecimal: "2764" is the heart, and
    // "31-20e3" the keycap of the digit 1.
    for (const std::string_view emoji : {family.data(), "🇺🇸", "👍🏽", "1\uFE0F\u20E3", "❤\uFE0F", "🏔",
                                         "<sprite name=\"31-20e3\">", "<sprite name=\"2764\">"})
        EXPECT_EQ(fontOf(emoji), FontFamily::EmojiFont()) << emoji;
}

TEST(Fonts, AMissingFamilyFallsBackAndIsLoggedOnce) {
    LogCapture log;
    EXPECT_EQ(&FontFamily::Find("Nonesuch"), &FontFamily::Default());
    EXPECT_EQ(&FontFamily::Find("Nonesuch"), &FontFamily::Default());
    // The second search finds the default family again without another warning.
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(HasSubstr("Nonesuch")));
}

TEST(TextLayout, WrapsAtBreaksAndSplitsOnlyWordsThatAreTooLong) {
    const float width = WidthOf("one two");
    // The width fits "one two" exactly, so the space after it hangs over the edge and stays in the
    // line. The hyphen allows a break, and the final newline opens one more, empty line.
    EXPECT_THAT(LinesOf(LayOut("one two three-four\n\nx\n", {width, 10})),
                ElementsAre("one two ", "three-", "four\n", "\n", "x\n", ""));
    // The zeros first move to a line of their own and are split only because they don't fit there
    // either: three, then two.
    EXPECT_THAT(LinesOf(LayOut("a 00000", {WidthOf("000") + 1, 10})), ElementsAre("a ", "000", "00"));
    // Even with no width a line takes one whole grapheme, so neither the family nor the accented
    // letter is torn apart.
    EXPECT_THAT(LinesOf(LayOut(std::string(family) + "e\u0301", {0, 0})), ElementsAre(family, "e\u0301"));
    EXPECT_THAT(LinesOf(LayOut("one two three", {1, 1}, {.wraps = false})), ElementsAre("one two three"));
}

TEST(TextLayout, AlignsEachLineWithoutTheSpaceItWrappedAt) {
    const TextLayout layout = LayOut("wide i", {WidthOf("wide") + 2, 100}, {.alignment = {1, 0.5f}});
    const float right = layout.Settings().bounds.XMax();
    // Character 3 is the "e" of "wide". It touches the right edge, so the space after it lies
    // outside.
    EXPECT_NEAR(layout.CharacterBox(3).XMax(), right, 0.5f);
    EXPECT_NEAR(layout.CharacterBox(5).XMax(), right, 0.01f);
    // A vertical alignment of 0.5 centres the two lines in the height of 100, so they meet at 50.
    EXPECT_NEAR(layout.Lines().at(0).Bottom(), 50, 0.01f);
    EXPECT_NEAR(layout.Lines().at(1).Top(), 50, 0.01f);
}

TEST(TextLayout, CutsOffWhatDoesNotFit) {
    // Wide enough for "one two" with an ellipsis, and high enough for two lines but not for the
    // third.
    const Vector2 twoLines{WidthOf("one two…") + 1, 50};
    const std::string source = "one two one two three";
    EXPECT_THAT(LinesOf(LayOut(source, twoLines, {.overflow = TextOverflow::Truncate})),
                ElementsAre("one two ", "one two"));
    EXPECT_THAT(LinesOf(LayOut(source, twoLines, {.overflow = TextOverflow::Ellipsis})),
                ElementsAre("one two ", "one two…"));
    EXPECT_THAT(LinesOf(LayOut(source, twoLines, {.wraps = false, .overflow = TextOverflow::Ellipsis})),
                ElementsAre("one two…"));
    // The first line stays even where the box is too low for it, and as it holds the whole text
    // there is no ellipsis.
    EXPECT_THAT(LinesOf(LayOut("one two", {twoLines.x, 1}, {.overflow = TextOverflow::Ellipsis})),
                ElementsAre("one two"));
    EXPECT_THAT(LinesOf(LayOut("😀😀", {1, 1}, {.overflow = TextOverflow::Ellipsis})), ElementsAre("…"));
}

TEST(TextLayout, AnEmptyLineStaysEmptyHoweverNarrow) {
    for (const TextOverflow overflow : {TextOverflow::Truncate, TextOverflow::Ellipsis})
        EXPECT_THAT(LinesOf(LayOut("", {-10, 20}, {.wraps = false, .overflow = overflow})), ElementsAre(""));
}

TEST(TextLayout, ShrinksRatherThanSplitsAWord) {
    const Ref<ShapedText> text = ShapedText::Of("Congratulations");
    const auto fit = [&](float width) {
        return TextLayout::FitFontSize(*text, {.bounds = {0, 0, width, 500}, .fontSize = 40}, 10);
    };
    EXPECT_EQ(fit(1000), 40);
    // Sizes are whole numbers, so a width made for 23.5 gives 23. At a width of 5 the search stops
    // at the minimum of 10, although the word doesn't fit.
    EXPECT_EQ(fit(WidthOf("Congratulations", 23.5f)), 23);
    EXPECT_EQ(fit(5), 10);
}

TEST(TextLayout, LinksAndCaretsCountUtf16UnitsWithoutTags) {
    const TextLayout layout = LayOut("😀<sprite name=\"1f600\"> <link=\"rl:1,2,-1\">go\nthere</link>!", {500, 100});
    // The emoji takes two units, the sprite tag one and the space one, so the link starts at 4. It
    // is 8 units long, the newline included.
    ASSERT_THAT(layout.Links(), ElementsAre(TextLink{"rl:1,2,-1", 4, 8}));
    // The link goes over a line break, so it has a box on each of its two lines.
    EXPECT_EQ(layout.BoxesOf(4, 12).size(), 2);
    EXPECT_TRUE(layout.LinkAt(layout.CharacterBox(11).Center()));
    EXPECT_FALSE(layout.LinkAt(layout.CharacterBox(12).Center()));

    const Rect emoji = layout.CharacterBox(0);
    // The halves of the emoji lead to the carets 0 and 2; 1 would lie inside its surrogate pair.
    EXPECT_EQ(layout.CaretNearest(emoji.Center() - Vector2{1, 0}), 0);
    EXPECT_EQ(layout.CaretNearest(emoji.Center() + Vector2{1, 0}), 2);
    // A point far to the upper right gives the end of the first line, before its newline at 6. Far
    // below, it is the end of the text.
    EXPECT_EQ(layout.CaretNearest({900, 900}), 6);
    EXPECT_EQ(layout.CaretNearest({900, -900}), 13);
}

} // namespace
} // namespace Engine
