/*
 * Runs widgets whose effect often unfolds over time, such as counting numbers, typed letters,
 * fades and gliding bars. A test feeds a value, lets RunSeconds or RunFrames pass, then compares
 * what is shown part-way and at the end. Part-way values get a tolerance where frame steps matter,
 * and some end values must be exact.
 */
#include "engine/canvas/image.h"
#include "engine/render/sprite.h"
#include "engine/text/text.h"
#include "runtime/random.h"
#include "tests/ui/widgets/widget_fixture.h"
#include "ui/controls/horizontal_percent_layout.h"
#include "ui/controls/pellory_progress_bar.h"
#include "ui/widgets/display/progress_widget.h"
#include "ui/widgets/input/pellory_long_press_button_widget.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// ShowLabel puts widgets on node L behind a Text, and Label reads that Text back, so ShowLabel
// must come first.
class GameWidgetsTest : public WidgetTest {
protected:
    void ShowLabel(const std::string& widgets) {
        Show(R"(<Node name="L"><Component of="Text"/>)" + widgets + "</Node>");
    }
    std::string Label() const { return At<Text>("L").GetText(); }
};

TEST_F(GameWidgetsTest, ANumberIsRoundedShortenedAndPutInItsFormat) {
    ShowLabel(R"(<FormattedNumberWidget key="n" shortenFrom="KILO" format="x{0}"/><RichTextStyleWidget key="bold"/>)");
    // The format wraps the finished number: 1500 is shortened to 1.5k, then becomes x1.5k. 2.5
    // gives 2, not 3, and null counts as 0.
    for (const auto& [number, text] : {std::pair{"999", "x999"}, {"1500", "x1.5k"}, {"2.5", "x2"}, {"null", "x0"}}) {
        Feed(Format(R"({{"n": {0}, "bold": true}})", number));
        EXPECT_EQ(Label(), text);
    }
    EXPECT_EQ(At<Text>("L").GetFontStyle(), FontStyle::Bold);
    Feed(R"({"bold": false})");
    EXPECT_EQ(At<Text>("L").GetFontStyle(), FontStyle::Normal);
}

TEST_F(GameWidgetsTest, ACountGoesOnFromWhatItShowsAndEndsExactly) {
    ShowLabel(R"(<RichTextWidget key="n"/><TextWidgetCountAnimation prefix="+"/>)");
    Feed(R"({"n": 0})");
    Feed(R"({"n": 100})");
    RunSeconds(0.5);
    EXPECT_EQ(Label(), "+50");
    // These are 2^24 + 1 and 2^53 + 1, the first whole numbers a float and a double cannot hold,
    // so the final text must not come from a rounded floating-point value.
    for (const std::string number : {"16777217", "9007199254740993"}) {
        const std::string shown = Label();
        Feed(R"({"n": )" + number + "}");
        // The count goes on from what is on show, 50 in the first round, not from the old target
        // of 100.
        EXPECT_NEAR(std::stod(Label()), std::stod(shown), 2);
        RunSeconds(1.1);
        EXPECT_EQ(Label(), "+" + number);
    }
    Feed(R"({"n": "many"})");
    EXPECT_EQ(Label(), "many");
}

TEST_F(GameWidgetsTest, ANumberMayCountToTheNext) {
    ShowLabel(R"(<FormattedNumberWidget key="n" shortenFrom="KILO" countSeconds="1"/>)");
    Feed(R"({"n": 1000})");
    EXPECT_EQ(Label(), "1k") << "there is nothing to count from";
    Feed(R"({"n": 3000})");
    RunSeconds(0.4);
    // The number is sent again, as when something else in the widget data changes. The label must go on counting.
    Feed(R"({"n": 3000})");
    RunSeconds(0.1);
    // stod stops at the k, so 2.5k is scaled back by 1000. A steady count would be at 2000 by now.
    EXPECT_NEAR(std::stod(Label()) * 1000, 2500, 100) << "it slows down towards the end";
    // Ends 1.1 s after the first 3000 but 0.7 s after the repeat, so a restarted count would not
    // be done.
    RunSeconds(0.6);
    EXPECT_EQ(Label(), "3k");
}

TEST_F(GameWidgetsTest, LettersAreErasedFromTheEndAndTypedFromTheStart) {
    // Fixes the scrambled letter at 0.
    const ScopedRandom random([] { return 0.0; });
    ShowLabel(R"(<RichTextWidget key="t"/><TextWidgetMatrixAnimation/>)");
    Feed(R"({"t": "ABC"})");
    RunSeconds(2);
    Feed(R"({"t": "XY"})");
    // Moves the samples off the edges of the steps. Spaces keep three characters while ABC is
    // erased and two while XY is typed.
    RunSeconds(0.1);
    for (const char* text : {"AB0", "A0 ", "0  ", "0 ", "X0", "XY"}) {
        EXPECT_EQ(Label(), text);
        RunSeconds(0.32);
    }
}

TEST_F(GameWidgetsTest, TwoTextsTakeTurnsWhileTheSecondHasSomethingToSay) {
    Show(R"(<Node name="Pair"><CrossFadingTextsWidget key="t" text1="@a" text2="@b"/>
              <Node id="a" name="A"><Component of="Text"/></Node><Node id="b" name="B"><Component of="Text"/></Node>
            </Node>)");
    const auto alphas = [&] { return std::vector{At<Text>("Pair/A").Tint().a, At<Text>("Pair/B").Tint().a}; };
    Feed(R"({"t": "Sale"})");
    for (const float first : {1.0f, 0.0f, 1.0f}) {
        RunSeconds(4.4);
        EXPECT_THAT(alphas(), ElementsAre(first, 1 - first));
    }
    NodeAt("Pair").SetActive(false);
    NodeAt("Pair").SetActive(true);
    // Counted from switching on again, this is B's turn; counted from the first feed it would be
    // A's, at 19.2 s.
    RunSeconds(6);
    EXPECT_THAT(alphas(), ElementsAre(0, 1));
    Feed(R"({"t": ""})");
    EXPECT_THAT(alphas(), ElementsAre(1, 0));
}

TEST_F(GameWidgetsTest, CrossFadingTextsResumeAtTheCurrentPhase) {
    Show(R"(<Node name="Pair"><CrossFadingTextsWidget key="t" startTimeKey="start" text1="@a" text2="@b"/>
              <Node id="a" name="A"><Component of="Text"/></Node><Node id="b" name="B"><Component of="Text"/></Node>
            </Node>)");
    // The values fit turns of 4.5 s that open with a half-second fade: 4.7 is 0.2 s into the
    // second turn, so B has 0.4 and A 0.6.
    for (const auto& [elapsed, first] : {std::pair(1.0, 1.0f), {4.7, 0.6f}, {6, 0}, {9.1, 0.2f}, {12, 1}}) {
        // Emptying t ends the previous case's turns, so the new start time is taken up when the
        // text returns.
        Feed(R"({"t": ""})");
        populator->widgetData["start"] = Time::GameTime() - elapsed;
        Feed(R"({"t": "Sale"})");
        EXPECT_NEAR(At<Text>("Pair/A").Tint().a, first, 0.05) << elapsed;
        EXPECT_NEAR(At<Text>("Pair/B").Tint().a, 1 - first, 0.05) << elapsed;
    }
}

TEST_F(GameWidgetsTest, ABarFollowsItsRecordEvenWhenAFieldIsWrong) {
    Show(R"(<Node name="Bar"><PelloryProgressBar/><ProgressWidget key="p"/></Node>)");
    const auto& bar = At<PelloryProgressBar>("Bar");
    Feed(Json::Write(DictionaryRef{{"p", ProgressWidget::PopulateWidgetData(0, 1, 2, false, "#FF0000")}}));
    RunSeconds(1);
    EXPECT_NEAR(bar.FillRatio(), 0.5, 0.02);

    // A wrong field leaves the others working: the bar keeps its red, and 0.4 is reached without a
    // usable timing.
    Feed(R"({"p": {"final_progress": 0.4, "timing": "slow", "progress_bar_color": "no colour"}})");
    RunSeconds(1);
    EXPECT_FLOAT_EQ(bar.FillRatio(), 0.4f);
    EXPECT_EQ(bar.GetColor(), (Color{1, 0, 0}));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Couldn't cast timing slow as float")));
}

TEST_F(GameWidgetsTest, AnImageGlidesDownToNothingAndAnElementTakesItsPercentage) {
    Show(R"(<Node name="I"><Component of="Image" type="Filled"/>
              <AnimatedImageProgressWidget key="from" fromKey="from" toKey="to" durationKey="seconds"/>
              <PercentLayoutElement/><PercentLayoutElementWidget key="from"/></Node>)");
    // 0 is a real target, so the image is at 0.4 after half the time, while the layout element
    // takes 0.8 at once.
    Feed(R"({"from": 0.8, "to": 0, "seconds": 2})");
    RunSeconds(1);
    EXPECT_NEAR(At<Image>("I").FillAmount(), 0.4, 0.02);
    EXPECT_FLOAT_EQ(At<PercentLayoutElement>("I").Percent(), 0.8f);
}

TEST_F(GameWidgetsTest, ALongPressRoundsHalvesToEven) {
    ShowLabel(
        R"(<Component of="Button"/><PressDetector/><PelloryLongPressButtonWidget call="on_call" progressText="@self"/>)");
    // 12.5 goes to 12 and 37.5 to 38, the even neighbours. Both ratios are exact in binary, so
    // they are true halves.
    for (const auto& [ratio, text] : {std::pair{0.125f, "12%"}, {0.375f, "38%"}}) {
        At<PelloryLongPressButtonWidget>("L").UpdateProgress(ratio);
        EXPECT_EQ(Label(), text);
    }
}

TEST_F(GameWidgetsTest, ASpriteFadesOutBeforeTheNextFadesIn) {
    Show(
        R"(<Node name="I"><Component of="Image"/><ImageWidget key="s" hideWhileLoading="true"/><ImageWidgetFadeAnimation/></Node>)");
    const Image& image = At<Image>("I");
    Feed(R"({"s": "day"})");
    assets->CompleteAll();
    RunSeconds(2);
    Feed(R"({"s": "night"})");
    assets->CompleteAll();
    // night has loaded, but day must stay until it has faded out.
    RunSeconds(0.4);
    EXPECT_EQ(image.GetSprite()->Name(), "day");
    EXPECT_LT(image.Alpha(), 0.2);
    RunSeconds(1);
    EXPECT_EQ(image.GetSprite()->Name(), "night");
    EXPECT_EQ(image.Alpha(), 1);
}

TEST_F(GameWidgetsTest, AnEffectIsRequestedOnceAndDroppedWhenItArrivesTooLate) {
    WriteData("views/sparkle.xml", "<Node><InterfaceParticles/></Node>");
    Show(R"(<Node name="P"><InterfaceParticleWidget condition="on" effect="Sparkle" playOnEnable="true"/></Node>)");
    const auto effectsAfter = [&](std::initializer_list<bool> conditions) {
        // No frame runs between the changes, so the effect is still on its way when false follows.
        // It must then be dropped, and a second true must not yield two children.
        for (bool isOn : conditions)
            root->GetComponent<WidgetModel>()->UpdateData({{"on", isOn}});
        RunFrames(2);
        return NodeAt("P").ChildCount();
    };
    EXPECT_EQ(effectsAfter({true, false}), 0);
    EXPECT_EQ(effectsAfter({true, false, true}), 1);
    EXPECT_EQ(effectsAfter({false}), 0);
}

} // namespace

} // namespace Nuvo
