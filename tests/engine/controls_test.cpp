/*
 * Plays pointer, wheel and key input on toggles, sliders, scroll views and dropdowns, and checks
 * how they answer. A test builds a scene from markup, then sends gestures through the fixture's
 * driver, which runs the frames they need. Results are read from the control, from the rectangles
 * of its parts or from a list that listeners fill, whose order matters. Coordinates count from the
 * bottom left, with y upwards.
 */
#include "engine/canvas/image.h"
#include "engine/controls/dropdown.h"
#include "engine/controls/scroll_view.h"
#include "engine/controls/scrollbar.h"
#include "engine/controls/slider.h"
#include "engine/controls/toggle.h"
#include "engine/input/event_system.h"
#include "engine/render/screen.h"
#include "engine/text/text.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"

namespace Engine {
namespace {

using testing::ElementsAre;

constexpr Vector2 middle{375, 667};

class ControlsTest : public CanvasTest {
protected:
    /// Shows a scroll view of 400 by 400, whose content is 1,400 high.
    ScrollView& ShowScrollView(const std::string& fields = "") {
        // The fields are spliced into the ScrollView tag, so they have to be attributes. With
        // 1,400 of content in a view of 400, the offset runs from 0 to 1,000.
        Show(R"(<Canvas/>
            <Node name="View"><RectTransform size="400"/><Image/><ScrollView verticalScrollbar="@bar" )" +
             fields + R"(/>
              <Node name="Content"><RectTransform anchor="stretch_top" height="1400"/></Node>
            </Node>
            <Node id="bar" name="Bar"><RectTransform size="40 700" offset="300 0"/><Image/>
              <Scrollbar direction="bottom_to_top" handle="@thumb"/>
              <Node id="thumb" name="Thumb"><RectTransform anchor="stretch"/></Node>
            </Node>)");
        return Get<ScrollView>("View");
    }

    InputDriver input{[this] { RunFrames(); }};
};

TEST_F(ControlsTest, AGroupKeepsOneToggleOnAndReportsTheOldOneFirst) {
    Show(R"(<Canvas/><ToggleGroup/>
        <Node name="A"><RectTransform offset="-200 0"/><Image/><Component of="Toggle" isOn="true"/></Node>
        <Node name="B"><Image/><Component of="Toggle" checkmark="@tick"/><Node id="tick" name="Tick"><Image/></Node></Node>)");
    std::vector<std::string> changes;
    for (const std::string name : {"A", "B"})
        Get<Toggle>(name).onValueChanged.Add(
            [&, name](bool isOn) { changes.push_back(name + (isOn ? " on" : " off")); });
    EXPECT_EQ(Get<Image>("Tick").Tint().a, 0);

    // The second tap must change nothing, as the group doesn't let its last toggle be switched
    // off.
    input.Tap(NodeNamed("B"));
    input.Tap(NodeNamed("B"));
    RunSeconds(1);
    EXPECT_THAT(changes, ElementsAre("A off", "B on"));
    EXPECT_EQ(Get<Image>("Tick").Tint().a, 1);
}

TEST_F(ControlsTest, ASliderFollowsThePointerInWholeStepsWithinItsRange) {
    Show(R"(<Canvas/>
        <Node name="Slider"><RectTransform size="400 80"/><Image/>
          <Component of="Slider" max="100" value="50" wholeNumbers="true" handle="@knob" fill="@fill"/>
          <Node id="fill" name="Fill"><RectTransform anchor="stretch"/></Node>
          <Node id="knob"><RectTransform size="60"/></Node>
        </Node>)");
    Slider& slider = Get<Slider>("Slider");
    std::vector<float> changes;
    slider.onValueChanged.Add([&](float value) { changes.push_back(value); });

    // The press lands on the knob, which reaches 30 to each side, and so changes nothing. The knob
    // then keeps its distance to the pointer: 41 pixels at 4 pixels per step add 10.25 to 50,
    // which is rounded to 60.
    input.Press(middle + Vector2{20, 0});
    input.MoveTo(middle + Vector2{61, 0});
    input.MoveTo(middle + Vector2{300, 200});
    input.Release(middle + Vector2{300, 200});
    input.Tap(middle - Vector2{100, 0});
    EXPECT_FLOAT_EQ(PlaceOf("Fill").width, 100);
    // Lowering the maximum cuts 25 to 10 and reports it. The tap on the disabled slider then adds
    // nothing.
    slider.SetMaxValue(10);
    slider.SetInteractable(false);
    input.Tap(middle);
    EXPECT_THAT(changes, ElementsAre(60, 100, 25, 10));
}

TEST_F(ControlsTest, AScrollViewFollowsDragsTheWheelAndItsScrollbar) {
    ScrollView& view = ShowScrollView();
    input.Drag(middle, middle + Vector2{80, 300});
    RunSeconds(1);
    EXPECT_THAT(view.Offset(), IsNear(Vector2{0, 300}));
    // Two notches of 100 each take the offset from 300 to 500, half of the range. The thumb takes
    // 400/1,400 of the bar's 700, which is 200. That leaves 500 to travel, so half way is 250.
    input.Scroll(middle, -2);
    EXPECT_THAT(view.NormalizedPosition(), IsNear(Vector2{0, 0.5f}));
    EXPECT_NEAR(PlaceOf("Thumb").y, 250, 0.01f);
    EXPECT_NEAR(PlaceOf("Thumb").height, 200, 0.01f);

    const Vector2 thumb = InputDriver::PointOf(NodeNamed("Thumb")) + Vector2{0, 30};
    // 125 of the thumb's 500 of travel is a quarter of the range, so the offset grows from 500 to
    // 750.
    input.Drag(thumb, thumb - Vector2{0, 125});
    EXPECT_NEAR(view.Offset().y, 750, 0.01f);
    input.Scroll(middle, 50);
    EXPECT_NEAR(view.Offset().y, 0, 0.01f);
}

TEST_F(ControlsTest, AScrollViewIgnoresWhatIsNoPosition) {
    ScrollView& view = ShowScrollView();
    for (const float nonsense : {NAN, INFINITY}) {
        view.SetNormalizedPositionAlong(1, nonsense);
        view.SetOffset({0, nonsense});
        // A frame runs in between, so that a bad value, had it been kept, could spread before a
        // good one is set.
        RunFrames();
        view.SetOffset({0, 300});
        EXPECT_EQ(view.Offset().y, 300);
    }
}

TEST_F(ControlsTest, AScrollViewCoastsStretchesAndComesToRest) {
    ScrollView& view = ShowScrollView();
    input.Fling(middle, middle + Vector2{0, 50});
    RunFrames(300);
    EXPECT_THAT(view.Offset().y, testing::AllOf(testing::Gt(150), testing::Lt(250)));

    input.Fling(middle, middle + Vector2{0, 600});
    RunFrames(120);
    EXPECT_EQ(view.Offset().y, 1000);

    input.Press(middle);
    // Beyond the end, the content follows only in part: 200 of pointer travel stretches it by 50
    // to 110.
    input.MoveTo(middle + Vector2{0, 200});
    EXPECT_THAT(view.Offset().y, testing::AllOf(testing::Gt(1050), testing::Lt(1110)));
    input.Release(middle + Vector2{0, 200});
    Get<RectTransform>("Content").SetSizeDelta({0, 100});
    RunSeconds(3);
    EXPECT_EQ(PlaceOf("Content").y, 0);

    // A view at rest must not ask for a new picture in each frame.
    const uint64_t version = Screen::PictureVersion();
    RunFrames(5);
    EXPECT_EQ(Screen::PictureVersion(), version);
}

TEST_F(ControlsTest, AStiffScrollViewNeitherStretchesNorCoasts) {
    ScrollView& view = ShowScrollView(R"(elastic="false" inertia="false")");
    input.Fling(middle, middle - Vector2{0, 100});
    EXPECT_EQ(view.Offset().y, 0);
    input.Fling(middle, middle + Vector2{0, 100});
    RunFrames(30);
    EXPECT_NEAR(view.Offset().y, 100, 0.01f);
}

TEST_F(ControlsTest, ADropdownListsItsOptionsOverEverythingUntilOneIsChosenOrItIsDismissed) {
    Show(R"(<Canvas/>
        <Node name="Sort"><RectTransform anchor="bottom" size="300 80" offset="0 100"/><Image/><RectMask/>
          <Component of="Dropdown" options="Name, Level, Power" caption="@caption" list="@list" item="@item"/>
          <Node id="caption" name="Caption"><Component of="Text"/></Node>
          <Node id="list" active="false"><RectTransform anchor="bottom" pivot="0.5 1" size="300 600"/>
            <VerticalLayoutGroup expandWidth="true"/>
            <Node id="item" active="false"><LayoutElement preferredHeight="80"/><Component of="Toggle"/><Component of="Text"/></Node>
          </Node>
        </Node>)");
    Dropdown& dropdown = Get<Dropdown>("Sort");
    std::vector<int> changes;
    dropdown.onValueChanged.Add([&](int index) { changes.push_back(index); });

    input.Tap(dropdown.Node());
    // The list hangs from the dropdown's lower edge, where its rows would leave the screen, so it
    // has to be moved up. Three rows of 80 then fill the heights from 0 to 240, and 40 hits the
    // last one, which also lies outside the dropdown's own mask.
    input.Tap({375, 40});
    EXPECT_EQ(Get<Text>("Caption").GetText(), "Power");
    EXPECT_FALSE(dropdown.IsOpen());

    input.Tap(dropdown.Node());
    input.Tap(middle);
    EXPECT_FALSE(dropdown.IsOpen());
    input.Tap(dropdown.Node());
    // A drag that starts on a row neither chooses it nor closes the list. So the first Escape
    // still has a list to close and doesn't count as a press of back, but the second one does.
    input.Drag({375, 40}, middle);
    input.PressKey(Key::Escape);
    EXPECT_FALSE(dropdown.IsOpen() || EventSystem::WasBackPressed());
    input.PressKey(Key::Escape);
    EXPECT_TRUE(EventSystem::WasBackPressed());

    // The chosen index 2 no longer exists and falls back to the last option, without a report to
    // the listeners.
    dropdown.SetOptions({"Name", "Level"});
    EXPECT_EQ(Get<Text>("Caption").GetText(), "Level");
    EXPECT_THAT(changes, ElementsAre(2));
}

} // namespace
} // namespace Engine
