/*
 * Checks that layouts, scrollers and rects keep clear of the unsafe edges of the screen. The
 * screen is set in pixels, while the expected paddings and offsets are in canvas units, so the
 * sizes have to be set before the view is shown and measured.
 */
#include "engine/controls/recycling_scroller.h"
#include "engine/layout/layout_group.h"
#include "engine/render/screen.h"
#include "tests/ui/view_fixture.h"

namespace Nuvo {
namespace {

using SafeAreaTest = ViewTest;

TEST_F(SafeAreaTest, KeepsClearOfTheChosenSidesInCanvasUnits) {
    WriteData("views/notched.xml", R"(<Node><ViewController transition="Transitions/Instant"/>
        <Node name="List"><VerticalLayoutGroup padding="8"/><SafeAreaLayoutGroupPadder sides="Top"/></Node>
        <Node name="Rows"><RecyclingScroller padding="8"/><SafeAreaScrollerPadder sides="Bottom"/></Node>
        <Node name="Bar"><RectTransform anchor="Bottom"/><SafeAreaRectTransformBounder sides="Top, Bottom"/></Node>
        <Node name="Page"><RectTransform anchor="Stretch"/><SafeAreaTransformWithBackground sides="Left, Right"/></Node>
        </Node>)");
    Screen::SetSize({1500, 2668});
    // The unsafe edges are 20 pixels left, 1500 - 1440 = 60 right, 40 at the bottom and 91 at the
    // top. The canvas is half as large as the screen, so they become 10, 30, 20 and 45.5 units.
    // The list's top padding is then 8 + 45.5, rounded to 54.
    Screen::SetSafeArea({20, 40, 1420, 2668 - 40 - 91});
    const SceneNode& view = Show("Notched")->Node();
    const auto rectOf = [&](const char* name) { return view.Find(name)->GetComponent<RectTransform>(); };

    EXPECT_EQ(view.Find("List")->GetComponent<LayoutGroup>()->Padding(), (RectOffset{8, 8, 54, 8}));
    EXPECT_EQ(view.Find("Rows")->GetComponent<RecyclingScroller>()->Padding(), (RectOffset{8, 8, 8, 28}));
    EXPECT_EQ(rectOf("Bar")->AnchoredPosition(), (Vector2{0, 20}));
    EXPECT_EQ(rectOf("Page")->OffsetMin(), (Vector2{10, 0}));
    EXPECT_EQ(rectOf("Page")->OffsetMax(), (Vector2{-30, 0}));
    EXPECT_EQ(rectOf("Right Background")->Size(), (Vector2{30, 1334}));
    EXPECT_FALSE(view.Find("Top Background"));
}

TEST_F(SafeAreaTest, FillsAWindowThatHasGrown) {
    WriteData("views/late.xml", R"(<Node><ViewController transition="Transitions/Instant"/>
        <VerticalLayoutGroup padding="8"/><SafeAreaLayoutGroupPadder sides="Top"/></Node>)");
    Screen::SetSize({675, 1200});
    // Asks for the safe area at the smaller size first. Were that answer kept after the growth,
    // 1334 - 1200 = 134 pixels would wrongly count as unsafe.
    Views().SafeArea();
    Screen::SetSize({750, 1334});
    EXPECT_EQ(Show("Late")->GetComponent<LayoutGroup>()->Padding(), (RectOffset{8, 8, 8, 8}));
}

} // namespace
} // namespace Nuvo
