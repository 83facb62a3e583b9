/*
 * Works the buttons, bars, sliders and scrolling views as a player would: an input driver presses,
 * drags and turns the wheel at points of the shown nodes, frames run, and the test reads the
 * resulting values. Each test builds its own small page from markup, in which @name refers to the
 * node or component with that id. Animations and held buttons need time to pass, so the order of
 * input, waiting and reading is part of what is checked.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/layout/layout_element.h"
#include "tests/ui/effects_fixture.h"
#include "ui/controls/horizontal_percent_layout.h"
#include "ui/controls/pellory_button.h"
#include "ui/controls/pellory_progress_bar.h"
#include "ui/controls/pellory_slider.h"
#include "ui/controls/scroll_rect_ex.h"

namespace Nuvo {
namespace {

class GameControlsTest : public EffectsTest {
protected:
    /// Shows a list that scrolls vertically, with 400 of its 1,000 units in view. In its middle is a list that scrolls
    /// horizontally, with 400 of its 1,200 units in view.
    void ShowNestedViews() {
        // The list is centred, so the outer view starts at an offset of (1000 - 400) / 2 = 300.
        // The inner content is anchored on the left and starts at 0. The row's centre is 150 below
        // the middle of the list, which is 650 from its top.
        Show(R"(<Canvas/><Node name="outer"><Image/><RectTransform size="400"/><ScrollRectEx/>
          <Node name="list"><RectTransform size="400 1000"/>
            <Node name="row"><RectTransform size="400 100" offset="0 -150"/></Node>
            <Node name="inner"><Image/><RectTransform size="400 200"/><ScrollRectEx horizontal="true" vertical="false"/>
              <Node><RectTransform anchor="left" size="1200 200"/></Node>
            </Node>
          </Node></Node>)");
    }

    ScrollRectEx& View(const char* name) { return Get<ScrollRectEx>(name); }
};

TEST_F(GameControlsTest, AButtonDropsWhilePressedAndExplainsItselfWhenNotActionable) {
    Show("<Canvas/><Node name='it'><Image/><PelloryButton content='@face'/><Node id='face' "
         "name='face'><Image/></Node></Node>");
    PelloryButton& button = Get<PelloryButton>("it");
    std::string heard;
    button.onClick.Add([&] { heard += "click "; });
    button.unactionableEvent.Add([&] { heard += "blocked "; });
    const Vector2 point = InputDriver::PointOf(button.Node());

    input.Press(point);
    EXPECT_EQ(Get<RectTransform>("face").AnchoredPosition().y, 0);
    input.Release(point);
    // At rest the face is raised by 4 units, and pressing brings it down to 0.
    EXPECT_EQ(Get<RectTransform>("face").AnchoredPosition().y, 4);
    button.SetActionable(false);
    input.Tap(point);
    button.SetInteractable(false);
    input.Tap(point);
    // The press and release give the click, and the tap on the unactionable button gives
    // "blocked". The last tap is silent, because a button that is not interactable does not
    // explain itself either.
    EXPECT_EQ(heard, "click blocked ");
}

TEST_F(GameControlsTest, ABarKeepsAnAnimationThatIsOnTimeAndRestartsAnyOther) {
    Show("<Canvas/><PelloryProgressBar fill='0.5'/>");
    PelloryProgressBar& bar = Get<PelloryProgressBar>("root");
    EXPECT_EQ(bar.Progress(), 0.5f);
    bar.AnimateProgress(0.2f, 0.8f, 4.0f, /*isSpeedBased=*/false);
    EXPECT_EQ(bar.FillRatio(), 0.2f);
    RunSeconds(1);
    // After one of four seconds the bar has gone from 0.2 to 0.35 and has three seconds left,
    // which is what this call asks for.
    const Tween running = bar.AnimateProgress(0.35f, 0.8f, 3.0f, /*isSpeedBased=*/false);
    RunSeconds(1);
    // The bar is now at 0.5 with two seconds left. Asking for 2.2 is near enough to keep the
    // running animation; asking for 1.0 is not, and starts another.
    EXPECT_EQ(bar.AnimateProgress(0.5f, 0.8f, 2.2f, /*isSpeedBased=*/false), running);
    EXPECT_NE(bar.AnimateProgress(0.5f, 0.8f, 1.0f, /*isSpeedBased=*/false), running);

    // Setting the progress directly must also stop the animation, or the bar would have moved on
    // after the next second.
    bar.SetProgress(0.3f);
    RunSeconds(1);
    EXPECT_EQ(bar.FillRatio(), 0.3f);
    bar.SetAnimatedProgress(0.9f);
    RunSeconds(0.1);
    EXPECT_NEAR(bar.FillRatio(), 0.5f, 0.04f);
    // The bar itself is still at about 0.5, but the property already gives the value it is heading
    // for.
    EXPECT_EQ(bar.AnimatedProgress(), 0.9f);
}

TEST_F(GameControlsTest, AHeldSliderSpeedsUpStageByStage) {
    Show(
        R"(<Canvas/><Node name="hold"><Image/><PressTrigger onPress='@slider.AutoIncrement()' onRelease='@slider.StopAutoChange()'/></Node>
        <Node name="slider"><PellorySlider id="slider" max="1000" changeInterval="0.25">
          <stages><Stage after="0.5" rate="5"/><Stage after="0.75" rate="10"/></stages>
        </PellorySlider></Node>)");
    std::vector<float> values;
    Get<Slider>("slider").onValueChanged.Add([&](float value) { values.push_back(value); });
    const Vector2 point = InputDriver::PointOf(NodeNamed("hold"));
    input.Tap(point);
    // If the release did not stop the automatic change, this second would add values. The wait
    // after the long press checks the same.
    RunSeconds(1);
    input.Press(point);
    RunFrames(128);
    input.Release(point);
    RunSeconds(1);
    // A change comes every 0.25 seconds. Two steps of 1 fill the 0.5 before the first stage, and
    // three steps of 5 fill the 0.75 before the second, so that time counts from the start of the
    // stage before and not from the press.
    EXPECT_THAT(values, testing::ElementsAre(1, 2, 7, 12, 17, 27, 37));
}

TEST_F(GameControlsTest, AStepperStopsWhenItsSliderMayNotBeUsed) {
    Show(R"xml(<Canvas/><Node name="group"><CanvasGroup/>
        <Node name="slider"><PellorySlider id="slider" max="1000"/></Node>
        <Node name="hold"><Image/>
          <PressTrigger onPress="@slider.Increment(); @slider.AutoIncrement()" onRelease="@slider.StopAutoChange()"/>
        </Node></Node>)xml");
    const auto value = [&] { return Get<Slider>("slider").GetValue(); };
    const Vector2 point = InputDriver::PointOf(NodeNamed("hold"));
    input.Press(point);
    RunSeconds(1);
    const float reached = value();
    EXPECT_GT(reached, 3);
    // Switching the group off stops the stepping. Switching it on again must not resume it,
    // although the pointer is still held down.
    for (const bool isAllowed : {false, true}) {
        Get<CanvasGroup>("group").SetInteractable(isAllowed);
        RunSeconds(1);
        EXPECT_EQ(value(), reached);
    }
    // The group is interactable again, so the trigger works and calls Increment. It is the slider
    // itself that must refuse.
    Get<Slider>("slider").SetInteractable(false);
    input.Release(point);
    input.Tap(point);
    EXPECT_EQ(value(), reached);
}

TEST_F(GameControlsTest, AStepButtonIsSwitchedOffAtItsEnd) {
    Show(R"(<Canvas/><Node name="slider"><IncrementalSlider max="3" step="2" increment="@up" decrement="@down"/></Node>
        <Node id="down" name="down"><PelloryButton/></Node><Node id="up" name="up"><Image/><PelloryButton/></Node>)");
    // The first tap goes from 0 to 2. The second would reach 4 and is held at the maximum of 3,
    // where the button for going up is switched off.
    input.Tap(NodeNamed("up"));
    EXPECT_TRUE(Get<Button>("up").IsEnabled());
    input.Tap(NodeNamed("up"));
    EXPECT_EQ(Get<Slider>("slider").GetValue(), 3);
    EXPECT_FALSE(Get<Button>("up").IsEnabled());
    EXPECT_TRUE(Get<Button>("down").IsEnabled());
}

TEST_F(GameControlsTest, AnInnerViewHandsOnWhatMovesAcrossIt) {
    ShowNestedViews();
    const Vector2 middle = InputDriver::PointOf(NodeNamed("inner"));
    // Takes off the 300 at which the outer view starts, so both parts begin at 0.
    const auto offsets = [&] { return Vector2{View("inner").Offset().x, View("outer").Offset().y - 300}; };
    // The larger part of a drag decides. This one belongs to the inner view and its 20 upwards are
    // dropped; the next belongs to the outer view and its 20 sideways are dropped.
    input.Drag(middle, middle + Vector2{-100, 20});
    EXPECT_THAT(offsets(), IsNear(Vector2{100, 0}));
    input.Drag(middle, middle + Vector2{-20, 60});
    EXPECT_THAT(offsets(), IsNear(Vector2{100, 60}));
    // The inner view has no use for the vertical wheel. One notch moves the outer view by 100,
    // from 60 to 160.
    input.Scroll(middle, -1);
    EXPECT_THAT(offsets(), IsNear(Vector2{100, 160}));
    EXPECT_FALSE(View("outer").IsDragging());
}

TEST_F(GameControlsTest, ScrollingToATargetCentresItUnlessTheWheelInterrupts) {
    ShowNestedViews();
    ScrollRectEx& view = View("outer");
    RectTransform& row = Get<RectTransform>("row");
    int arrivals = 0;
    view.ScrollToAndDo(&row, {0.5f, 0.5f}, /*immediate=*/false, [&] { ++arrivals; });
    RunSeconds(0.5);
    EXPECT_THAT(view.GetTargetNormalizedPosition(row, {0.5f, 0.5f}), IsNear(Vector2{0.5f, 0.5f}));
    // The row's centre is 650 from the top and half the view is 200, so the view must start at
    // 450.
    EXPECT_NEAR(view.Offset().y, 450, 0.01f);

    view.ScrollToAndDo(&row, {0, 0}, /*immediate=*/false, [&] { ++arrivals; });
    RunFrames(3);
    // The wheel turns while the second scroll is under way. That scroll is given up and its
    // callback is not called, so arrivals stays at 1.
    input.Scroll(InputDriver::PointOf(view.Node()), 1);
    RunSeconds(0.5);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(GameControlsTest, ContentThatFitsCannotBeScrolled) {
    ShowNestedViews();
    // The view is 400 high. The small size comes first, so the larger one also shows that
    // scrolling is switched on again. At 900 the list is too wide as well, but a direction that
    // was off must stay off.
    for (const float size : {300.0f, 900.0f}) {
        Get<RectTransform>("list").SetSizeDelta({size, size});
        View("outer").UpdateScrollability();
        RunFrames();
        EXPECT_EQ(View("outer").vertical, size > 400);
        EXPECT_FALSE(View("outer").horizontal);
    }
}

TEST_F(GameControlsTest, SizesAndPlacesFollowOtherNodes) {
    Show(R"(<Canvas/>
        <Node id="view" name="view"><LayoutElement/><ExtendedScrollRect syncHeight="true" viewportLayout="@view"/>
          <Node id="content" name="content"><LayoutElement minWidth="30" preferredHeight="250"/></Node></Node>
        <Node name="fitted"><TargetContentSizeFitter content="@content" horizontalFit="min" verticalFit="preferred"/></Node>
        <Node name="percent"><RectTransform size="400"/><HorizontalPercentLayout/>
          <Node name="half"><PercentLayoutElement percent="0.5" adjustment="7"/></Node>
          <Node name="full"><PercentLayoutElement percent="1" adjustment="7"/></Node></Node>)");
    EXPECT_EQ(Get<LayoutElement>("view").PreferredHeight(), 250);
    EXPECT_EQ(Get<RectTransform>("fitted").Size(), (Vector2{30, 250}));
    // Half of 400 plus the adjustment of 7. The full one would come to 407, but is held at 300 so
    // that its own width of 100 stays inside.
    EXPECT_EQ(Get<RectTransform>("half").AnchoredPosition().x, 207);
    EXPECT_EQ(Get<RectTransform>("full").AnchoredPosition().x, 300);

    Get<LayoutElement>("content").SetPreferredHeight(350);
    Get<RectTransform>("percent").SetSizeDelta({600, 400});
    Get<PercentLayoutElement>("half").SetPercent(0.25f);
    Get<RectTransform>("full").SetSizeDelta({50, 50});
    // The sizes and places follow in the next frame, not in the setters. Now 0.25 * 600 + 7 = 157,
    // and the full one stops at 600 - 50 = 550.
    RunFrames();
    EXPECT_EQ(Get<RectTransform>("fitted").Size(), (Vector2{30, 350}));
    EXPECT_EQ(Get<RectTransform>("half").AnchoredPosition().x, 157);
    EXPECT_EQ(Get<RectTransform>("full").AnchoredPosition().x, 550);
}

} // namespace

} // namespace Nuvo
