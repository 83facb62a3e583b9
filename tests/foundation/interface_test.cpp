/*
 * Tests the interface helpers of the foundation together with the engine's canvas: colours,
 * geometry, rectangles, grids, labels, colliders, press tints, device data and the debug menu.
 * Plain calculations run without a fixture. The others show a canvas from markup, run frames so
 * that layout and input take effect, and then read the components. The debug menu is operated by
 * simulated keys and taps.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/controls/dropdown.h"
#include "engine/data/type_registry.h"
#include "engine/layout/grid_layout_group.h"
#include "engine/layout/layout_element.h"
#include "engine/physics/collider.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_manager.h"
#include "engine/text/text.h"
#include "foundation/debug/debug_menu_manager.h"
#include "foundation/foundation_registration.h"
#include "foundation/platform/platform_utility.h"
#include "foundation/ui/actionable_button_state_handler.h"
#include "foundation/ui/color_extension.h"
#include "foundation/ui/component_extension.h"
#include "foundation/ui/geometry_extension.h"
#include "foundation/ui/layout_extension.h"
#include "foundation/ui/press_detector.h"
#include "foundation/ui/rect_transform_extension.h"
#include "foundation/ui/text_extension.h"
#include "foundation/ui/ui_collider.h"
#include "foundation/ui/ui_polygon.h"
#include "platform/build_info.h"
#include "platform/device/device.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The order counts, since the least value that is set explains the block. Poor therefore goes
// before Locked.
NAMED_ENUM(Blocked, Busy, Poor, Locked);

// While a phone object exists, the platform helpers and the debug overlay take the keyboard and
// the memory figures from it.
class Phone : public Device {
    std::optional<SoftKeyboard> ShownKeyboard() const override { return SoftKeyboard{833, 60}; }
    MemoryUse ProcessMemory() const override { return {1023, 1024, 2047}; }
};

class InterfaceTest : public CanvasTest {
protected:
    // Markup names components by type, so the foundation's types must be registered before a test
    // shows any.
    InterfaceTest() { RegisterFoundationTypes(TypeRegistry::Instance()); }

    // Taps the first label below the root that has exactly this text. The frames afterwards let a
    // menu change its page before the next label is looked up. A failed search leaves this helper,
    // but not the calling test.
    void TapText(std::string_view text) {
        const auto labels = root->GetComponentsInChildren<Text>();
        const auto label = std::ranges::find_if(labels, [&](const auto& each) { return each->GetText() == text; });
        ASSERT_NE(label, labels.end()) << text;
        input.Tap((*label)->Node());
        RunFrames();
    }

    InputDriver input{[this] { RunFrames(); }};
};

TEST(ColorExtension, WritesHexAndScalesBrightness) {
    // Channels are limited to the range from 0 to 1 first, so 2 becomes ff and -1 becomes 00. Half
    // of 255 is rounded up to 80.
    EXPECT_EQ(ColorExtension::ToHex({2, -1, 0.5f, 1}), "ff0080ff");
    // The top byte, 7f, is ignored, and the colour is opaque.
    EXPECT_EQ(ColorExtension::ToHex(ColorExtension::CreateFromRGBInt(0x7f0a0b0c)), "0a0b0cff");
    EXPECT_EQ(ColorExtension::AdjustValue(Color{0.5f, 0.25f, 0, 0.5f}, 1).a, 0.5f);
    // Four times the brightness would be 2, so it stops at 1. The channels grow by the same factor
    // of 2, which turns 0.25 into 0.5 and keeps the hue.
    EXPECT_EQ(ColorExtension::AdjustValue(Color{0.5f, 0.25f, 0, 0.5f}, 4), (Color{1, 0.5f, 0, 1}));
}

TEST(GeometryExtension, TriangleEdgesAndSoftOutlines) {
    // The point lies on an edge. It counts as inside when the corners run anticlockwise, but not
    // when they run clockwise. A point in the interior counts even for clockwise corners.
    EXPECT_TRUE(Vector2Extension::PointInTriangle2D({2, 0}, {0, 0}, {4, 0}, {0, 4}));
    EXPECT_FALSE(Vector2Extension::PointInTriangle2D({2, 0}, {0, 0}, {0, 4}, {4, 0}));
    EXPECT_TRUE(Vector2Extension::PointInTriangle2D({1, 1}, {0, 0}, {0, 4}, {4, 0}));
    EXPECT_FALSE(Vector2Extension::PointInTriangle2D({3, 3}, {0, 0}, {4, 0}, {0, 4}));

    UIPolygon polygon;
    polygon.AddRectSoft({0, 0, 10, 20}, 1);
    // The corners are drawn in by the softness of 1, while the middles of the sides stay on the
    // rectangle. The first point is repeated to close the outline.
    const std::vector<Vector2> octagon{{1, 1}, {0, 10}, {1, 19}, {5, 20}, {9, 19}, {10, 10}, {9, 1}, {5, 0}, {1, 1}};
    EXPECT_EQ(polygon.begin()->GetPathPoints(), octagon);
}

TEST(ActionableButtonStateHandler, TheLeastReasonThatIsSetExplainsTheBlock) {
    LogCapture log;
    // The flag makes the handler log the states that have no entry. Busy has an entry without
    // texts, so it isn't reported.
    ActionableButtonStateHandler<Blocked> handler({{Blocked::Poor, "Short", "No gold"}, {Blocked::Busy}}, true);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("One missing state: Locked.")));
    handler.SetNotActionableState(Blocked::Locked, true);
    handler.SetNotActionableState(Blocked::Poor, true);
    EXPECT_EQ(handler.GetError().value().errorMessage.SourceText(), "No gold");
    // The result tells whether the button can be used now. Locked still blocks it, and having no
    // texts of its own, it shows the default title.
    EXPECT_FALSE(handler.SetNotActionableState(Blocked::Poor, false));
    EXPECT_EQ(handler.GetError().value().errorTitle.SourceText(), "Oops!");
    EXPECT_TRUE(handler.SetNotActionableState(Blocked::Locked, false));
    EXPECT_FALSE(handler.GetError());
}

TEST_F(InterfaceTest, RectanglesConvertBetweenSpaces) {
    Screen::SetSize({800, 1600});
    Show(R"(<Canvas scaleFactor="2"/>
        <Node name="a"><RectTransform anchor="top_left" size="100 200" offset="50 -100"/></Node>
        <Node name="b"><RectTransform size="60" offset="9 9"/></Node>)");
    RectTransform& a = Get<RectTransform>("a");
    RectTransform& b = Get<RectTransform>("b");
    const Canvas& canvas = Get<Canvas>("root");
    // The canvas scale of 2 turns the offset of 50 and 100 from the top left corner into 100 and
    // 200 pixels, and doubles the size.
    EXPECT_EQ(RectTransformExtension::GetScreenRect(a, canvas), (Rect{100, 200, 200, 400}));
    // Here y counts from the bottom: 1600 - 200 - 400 = 1000, and 1000 / 1600 = 0.625.
    EXPECT_EQ(RectTransformExtension::GetNormalizedCameraRect(a, canvas), (Rect{0.125f, 0.625f, 0.25f, 0.25f}));
    // The origin is the middle of the canvas, which measures 400 by 800 units: 50 - 200 = -150,
    // and 500 - 400 = 100.
    EXPECT_EQ(RectTransformExtension::GetCanvasModelRect(a, canvas), (Rect{-150, 100, 100, 200}));
    // This is the offset that would put b on the centre of a, so b's present offset of 9 isn't
    // subtracted.
    EXPECT_THAT(RectTransformExtension::GetCenterPositionRelativeTo(a, b), IsNear(Vector2{-100, 200}));

    const Rect before = RectTransformExtension::GetWorldRect(a);
    RectTransformExtension::SetParentRectStays(a, b);
    EXPECT_EQ(RectTransformExtension::GetWorldRect(a), before);
}

TEST_F(InterfaceTest, GridsAreMeasuredAndComponentsCopied) {
    Show(R"(<Canvas/><Node name="grid"><GridLayoutGroup cellSize="100 50" spacing="10"/>
        <Node name="a"><LayoutElement minWidth="5"/></Node><Node name="b"><LayoutElement/></Node></Node>)");
    GridLayoutGroup& grid = Get<GridLayoutGroup>("grid");
    // Three columns fit, as (320 + 10) / (100 + 10) = 3. Seven cells then need three rows: 3 * 50
    // + 2 * 10 = 170.
    EXPECT_EQ(GridLayoutGroupExtension::GetHeight(grid, 7, 320), 170);
    // There is at least one column, however narrow the width, so two cells take 2 * 50 + 10 = 110.
    EXPECT_EQ(GridLayoutGroupExtension::GetHeight(grid, 2, 1), 110);
    const LayoutElement& source = Get<LayoutElement>("a");
    EXPECT_EQ(LayoutGroupExtension::GetLayoutElementRoot(source).Name(), "grid");
    EXPECT_EQ(ComponentExtension::GetCopyOf(Get<LayoutElement>("b"), source)->MinWidth(), 5);
    // The two components are of different types, so nothing is copied and the result is null.
    EXPECT_FALSE(ComponentExtension::GetCopyOf(grid, source));

    const auto newLabel = [&](const char* name) { return NodeNamed(name).AddComponent<Text>(); };
    const Handle<Text> label = newLabel("a");
    const Handle<Text> copy = newLabel("b");
    label->SetText("Long enough");
    copy->SetText("Short");
    // Measures both labels before the copy. A width remembered from the old text would make the
    // comparison after it fail.
    EXPECT_NE(copy->PreferredWidth(), label->PreferredWidth());
    ComponentExtension::GetCopyOf(*copy, *label);
    EXPECT_EQ(copy->PreferredWidth(), label->PreferredWidth());
}

TEST_F(InterfaceTest, ALabelIsShortenedOnlyWhenItIsCutOff) {
    Show("<Canvas/><Node name='it'><RectTransform size='200 36'/><Component of='Text' text='Short' "
         "overflow='truncate'/></Node>");
    Text& label = Get<Text>("it");
    TextExtension::TruncateToFit(label);
    EXPECT_EQ(label.GetText(), "Short");
    label.SetText("Willow Bend Extraordinary");
    TextExtension::TruncateToFit(label);
    // The cut falls between words, and the space before the ellipsis goes too.
    EXPECT_EQ(label.GetText(), "Willow Bend…");
    label.SetRichText(true);
    label.SetText("<i></i><color=red>Willow</color> Bend Extraordinary");
    TextExtension::TruncateToFit(label);
    // Tags take up no width and survive, so the same words remain as in the plain text.
    EXPECT_EQ(label.GetText(), "<i></i><color=red>Willow</color> Bend…");
}

TEST_F(InterfaceTest, AColliderFitsItsRectangleAndObeysGroups) {
    Show(R"(<Canvas/><CanvasGroup/><Node name="near"><CanvasGroup/>
        <Node name="it"><RectTransform size="100 40"/><UICollider margin="10 0 4 0"/></Node></Node>)");
    const BoxCollider2D& box = Get<BoxCollider2D>("it");
    // The margins widen the box by 10 on the left and 4 at the top. Its centre moves by half of
    // that, -5 and 2.
    EXPECT_EQ(std::pair(box.size, box.offset), std::pair(Vector2{110, 44}, Vector2{-5, 2}));
    Get<CanvasGroup>("root").SetInteractable(false);
    // The collider's own flag can't override a group above it that forbids interaction.
    Get<UICollider>("it").SetInteractable(true);
    EXPECT_FALSE(box.IsEnabled());
    // The nearer group now shields the collider from the root's setting, so its box is enabled
    // again.
    Get<CanvasGroup>("near").SetIgnoreParentGroups(true);
    EXPECT_TRUE(box.IsEnabled());
}

TEST_F(InterfaceTest, APressTintsFurtherGraphicsAndIsTimed) {
    Show(R"(<Canvas/><Node name="it"><Image/><PressDetector/>
        <MultiTintButton graphics="@a"><colorOverrides><Pair graphic="@b"><colors pressed="#F00"/></Pair></colorOverrides></MultiTintButton>
        <Node id="a" name="a"><Image/></Node><Node id="b" name="b"><Image/></Node></Node>)");
    input.Press(InputDriver::PointOf(NodeNamed("it")));
    RunSeconds(1);
    // One second is 1e7 units, so a unit is 100 nanoseconds. The tolerance of 0.04 seconds allows
    // for a few frames.
    EXPECT_NEAR(Get<PressDetector>("it").GetPressDuration(), 1e7, 4e5);
    // The first graphic has no colours of its own and takes the default tint for a press. The
    // second has an override and turns red.
    EXPECT_EQ(Get<Graphic>("a").Tint(), StateColors().pressed);
    EXPECT_EQ(Get<Graphic>("b").Tint(), Color::Red());
    // Disabling the button resets the tint at once, without a frame in between.
    Get<Selectable>("it").SetEnabled(false);
    EXPECT_EQ(Get<Graphic>("b").Tint(), Color::White());
    input.Release({});
    EXPECT_EQ(Get<PressDetector>("it").GetPressDuration(), 0);
}

TEST_F(InterfaceTest, TheDeviceTellsOfItsKeyboardAndMemory) {
    // Without a device that reports a keyboard, the height is 0.
    EXPECT_EQ(PlatformUtility::GetKeyboardHeight(true), 0);
    const Phone phone;
    Show("<Canvas scaleFactor='2'/><DebugOverlayController info='@info'/><Node id='info' name='info'><Component "
         "of='Text'/></Node>");
    EXPECT_EQ(PlatformUtility::GetKeyboardHeight(true), 561);
    EXPECT_EQ(PlatformUtility::GetRelativeKeyboardHeight(Get<RectTransform>("root"), false), 250);
    if (!IsDebugBuild())
        GTEST_SKIP() << "Only debug builds show the frame rate and the memory in use.";
    // A second's worth of frames gives the overlay enough to work out a rate.
    RunFrames(60);
    EXPECT_EQ(Get<Text>("info").GetText(), "60.0 fps 2.0 MB total mem");
}

TEST_F(InterfaceTest, AKeyLeadsToTheDebugMenuAndThatToTheOverlay) {
    if (!IsDebugBuild())
        GTEST_SKIP() << "Only debug builds have the debug menu.";
    Show("<DebugKey/>");
    const auto shows = [](std::string_view text) {
        // Searches the whole scene, as the menu and the overlay needn't be below the root.
        // Inactive labels are skipped, because a hidden one may still hold its text.
        return std::ranges::any_of(SceneManager::FindComponents<Text>(), [&](const Handle<Text>& label) {
            return label->IsActiveAndEnabled() && label->GetText().find(text) != std::string::npos;
        });
    };
    const auto tap = [&] {
        const auto labels = SceneManager::FindComponents<Text>();
        input.Tap((*std::ranges::find(labels, "Frame Rate and Memory", &Text::GetText))->Node());
        RunFrames(2);
    };
    input.PressKey(Key::Tab, /*shift=*/false, /*control=*/true);
    RunFrames(2);
    // The same entry switches the overlay on with one tap and off with the next.
    tap();
    EXPECT_TRUE(shows(" fps "));
    tap();
    EXPECT_FALSE(shows(" fps "));
    // The shortcut that opened the menu also closes it.
    input.PressKey(Key::Tab, /*shift=*/false, /*control=*/true);
    EXPECT_FALSE(shows("Debug Menu"));
}

TEST_F(InterfaceTest, TheDebugMenuIsWalkedByTaps) {
    if (!IsDebugBuild())
        GTEST_SKIP() << "Only debug builds have the debug menu.";
    // The menu becomes the root, so that the fixture's searches by name and by text look inside
    // it.
    root = Assets::Instantiate("Debug/Menu");
    RunFrames();
    std::vector<std::string> done;
    const auto pick = New<DropdownSelectionDriver>("Give", std::vector<std::string>{"Gold", "Gems"},
                                                   [&](std::string option) { done.push_back(option); });
    const auto row =
        New<HorizontalLayoutDriver>(DebugMenuDrivers{New<ButtonDriver>("Heal", [&] { done.push_back("Heal"); })});
    const auto inner = New<GenericMenuDriver>("B", DebugMenuDrivers{pick, row});
    DebugMenuManager& manager = *root->GetComponent<DebugMenuManager>();
    manager.RegisterDrivers({New<GenericMenuDriver>("A", DebugMenuDrivers{inner})});
    manager.ShowDebugMenu();
    // Showing the menu twice must not add a second page.
    manager.ShowDebugMenu();
    RunFrames(2);
    EXPECT_EQ(NodeNamed("Pages").ChildCount(), 1);

    // Opens A and then B. The first "Go" takes the option chosen at the start, Gold. Tapping
    // "Gold" opens the list, "Gems" selects from it, and the second "Go" hands that over. "Back"
    // leads from B to A.
    for (const char* text : {"A", "B", "Go", "Gold", "Gems", "Go", "Heal", "Back"})
        TapText(text);
    EXPECT_THAT(done, ElementsAre("Gold", "Gems", "Heal"));
    EXPECT_EQ(Get<Text>("Header").GetText(), "A");
    TapText("Close");
    // After closing, the menu starts at its top page again, where there is nothing to go back to.
    manager.ShowDebugMenu();
    EXPECT_EQ(Get<Text>("Header").GetText(), "Debug Menu");
    EXPECT_FALSE(NodeNamed("Back").IsActiveSelf());
}

} // namespace

} // namespace Nuvo
