/*
 * Drives a `RecyclingScroller` with a list whose source records what it is asked and which cells
 * are in use. `ShowRows` builds the scroller and loads the source, then a test scrolls, drags or
 * jumps and checks where the rows are. Unless a test sets a page size, five rows in succession
 * take 50 + 4 * 100 = 450 without spacing, and most expected positions follow from that. Sizes
 * reported by the source and sizes measured by the layout differ on purpose, so it is visible
 * which of them the scroller used.
 */
#include "engine/assets/load_pace.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/controls/scroll_view.h"
#include "engine/layout/layout_element.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"

#include <set>

namespace Engine {
namespace {

// The centre of the viewport: `TopOf` adds half its height to find the upper edge, and the input
// is aimed here.
constexpr Vector2 middle{375, 667};

/// The rows of a list. Every fifth row is a heading, which is half as high as the others.
struct Rows : Object, IScrollerSource {
    int GetNumberOfCells(RecyclingScroller&) override { return count; }
    float GetCellViewSize(RecyclingScroller&, int index) override {
        ++questions;
        return pageSize.value_or(index % 5 == 0 ? 50 : 100);
    }
    Handle<ScrollerCell> GetCellView(RecyclingScroller& scroller, int index) override {
        ++questions;
        const Handle<ScrollerCell> cell = scroller.TakeCell(index % 5 == 0 ? *heading : *row);
        cell->Node().SetName(std::to_string(index));
        // Differs from both sizes given by `GetCellViewSize`, so a row is 160 high only where the
        // scroller uses measured sizes.
        cell->GetComponent<LayoutElement>()->SetPreferredHeight(160);
        bound.insert(cell.Get());
        // Runs after the cell has entered `bound`, because the action may reload the list, which
        // can recycle this cell and come back into this method.
        onBind.RunOnce();
        return cell;
    }
    std::optional<std::string> GetCellDataKey(RecyclingScroller&, int index) override { return std::to_string(index); }
    void OnCellViewWillRecycle(ScrollerCell& cell) override { bound.erase(&cell); }

    int count = 0;
    std::optional<float> pageSize;
    Handle<ScrollerCell> heading;
    Handle<ScrollerCell> row;
    Completion<> onBind;
    int questions = 0;
    std::set<ScrollerCell*> bound;
};

class RecyclingScrollerTest : public CanvasTest {
protected:
    /// Shows a list with this many rows in a viewport of 400 by 400.
    RecyclingScroller& ShowRows(int count, const std::string& fields = "") {
        Show(R"(<Canvas/>
            <Node name="List"><RectTransform size="400"/><Image/><RecyclingScroller )" +
             fields + R"(/>
              <Node name="Heading" active="false"><ScrollerCell cellIdentifier="heading"/><LayoutElement/></Node>
              <Node name="Row" active="false"><ScrollerCell cellIdentifier="row"/><LayoutElement/></Node>
            </Node>)");
        // The count and both templates must be in place before `Reload`, which starts asking the
        // source for sizes and cells.
        rows->count = count;
        rows->heading = root->Find("List/Heading")->GetComponent<ScrollerCell>();
        rows->row = root->Find("List/Row")->GetComponent<ScrollerCell>();
        RecyclingScroller& scroller = Get<RecyclingScroller>("List");
        scroller.SetSource(rows);
        scroller.Reload();
        return scroller;
    }

    /// Returns the distance from the top of the viewport down to the top of a row.
    float TopOf(int index) const {
        // World y grows upwards, so the row's top is subtracted from the viewport's. A row that is
        // partly scrolled out at the top gives a negative distance.
        return middle.y + 200 - Get<RectTransform>(std::to_string(index)).WorldCorners()[1].y;
    }

    Ref<Rows> rows = New<Rows>();
    InputDriver input{[this] { RunFrames(); }};
};

TEST_F(RecyclingScrollerTest, ScrollsALongListWithAFewObjectsAndFewQuestions) {
    RecyclingScroller& scroller = ShowRows(20'000, R"(spacing="10" padding="30 10 20 40")");
    EXPECT_EQ(PlaceOf("2"), (Rect{30, 190, 360, 100}));
    // Five rows with their spacing take 500, and there are 4,000 such groups. The last row has no
    // spacing after it, the paddings at top and bottom add 20 + 40, and the viewport's 400 need no
    // scrolling.
    EXPECT_EQ(scroller.ScrollSize(), 4'000 * 500 - 10 + 60 - 400);
    float reportedPosition = 0;
    scroller.onScrolled.Add([&](Vector2, float position) { reportedPosition = position; });

    rows->questions = 0;
    for (int i = 0; i < 50; ++i)
        input.Scroll(middle, -1);
    EXPECT_EQ(reportedPosition, 5'000);
    // Rows 0 to 3 were visible and rows 50 to 53 are now. That brings in rows 4 to 53, one request
    // for a cell each, with no size asked again.
    EXPECT_EQ(rows->questions, 50);
    EXPECT_EQ(TopOf(50), 20);
    EXPECT_EQ(scroller.ActiveCell(50)->cellIdentifier, "heading");
    EXPECT_EQ(scroller.ActiveCell(51)->cellIdentifier, "row");
    EXPECT_FALSE(scroller.ActiveCell(0));
    EXPECT_LE(scroller.View().Content()->Node().ChildCount(), 6);

    const Handle<ScrollerCell> cell = scroller.ActiveCell(52);
    // Reloading in place must give row 52 the same object again.
    scroller.Reload(scroller.NormalizedScrollPosition());
    EXPECT_EQ(scroller.ActiveCell(52), cell);

    // With no rows, the jump to row 3 has no target and must be harmless, and no cell may stay
    // bound.
    rows->count = 0;
    scroller.Reload();
    scroller.JumpTo(3);
    RunFrames();
    EXPECT_THAT(rows->bound, testing::IsEmpty());
    EXPECT_EQ(scroller.FirstVisibleIndex(), -1);
}

TEST_F(RecyclingScrollerTest, FillsOverAFewFramesUntilThePlayerTakesHold) {
    // With no time to spend, the scroller still binds one row per frame, so the list gets filled
    // eventually. Once the player scrolls, it must fill the viewport at once: at offset 10, rows 0
    // to 4 are visible.
    LoadPace::limit = TimeSpan();
    ShowRows(1000);
    const size_t atFirst = rows->bound.size();
    EXPECT_LT(atFirst, 2u);
    RunFrames(2);
    EXPECT_EQ(rows->bound.size(), atFirst + 2);
    input.Scroll(middle, -0.1f);
    // The limit is shared by the whole program, so it must not stay set for other tests.
    LoadPace::limit.reset();
    EXPECT_GE(rows->bound.size(), 5u);
}

TEST_F(RecyclingScrollerTest, JumpsLineUpAPointOfTheRowWithOneOfTheViewport) {
    RecyclingScroller& scroller = ShowRows(100, R"(spacing="10")");
    // The first number picks the point of the viewport and the second that of the row: {0, 0.25}
    // puts a quarter of the row, 25, above the upper edge, and {0.5, 0.5} gives 200 - 50 = 150.
    // With `true` the spacing counts as part of the row. The last two jumps stop at the ends of
    // the list: row 99 cannot get above 300, nor row 1 below 60.
    const std::vector<std::tuple<int, ScrollJump, float>> cases{
        {21, {}, 0},   {21, {0, 0.25f}, -25}, {21, {0, 0, true}, 10}, {21, {0.5f, 0.5f}, 150}, {21, {1, 1, true}, 290},
        {99, {}, 300}, {1, {1, 1}, 60}};
    for (const auto& [index, jump, top] : cases) {
        scroller.JumpTo(index, jump);
        EXPECT_EQ(TopOf(index), top);
    }
}

TEST_F(RecyclingScrollerTest, ATweenedJumpCompletesOnceHoweverItEnds) {
    RecyclingScroller& scroller = ShowRows(100);
    int completions = 0;
    const ScrollJump slowly{.ease = Ease::Linear, .seconds = 1, .onComplete = [&] { ++completions; }};
    scroller.JumpTo(10, slowly);
    // Row 10 starts at 2 * 450 = 900, so half a second of linear movement leads to 450.
    RunFrames(30);
    EXPECT_NEAR(scroller.ScrollPosition(), 450, 1);
    EXPECT_TRUE(scroller.IsTweening() && completions == 0);
    RunFrames(31);
    EXPECT_EQ(scroller.ScrollPosition(), 900);
    EXPECT_TRUE(!scroller.IsTweening() && completions == 1);

    // The second jump replaces the first and the player's scrolling stops the second, yet both
    // must report completion, which makes three. The 90 frames outlast a tween, so one that was
    // still running would show in the position.
    scroller.JumpTo(50, slowly);
    scroller.JumpTo(60, slowly);
    input.Scroll(middle, 1);
    RunFrames(90);
    EXPECT_NEAR(scroller.ScrollPosition(), 800, 0.01f);
    EXPECT_EQ(completions, 3);
}

TEST_F(RecyclingScrollerTest, MeasuredRowsKeepTheViewSteadyAndAreRememberedByKey) {
    RecyclingScroller& scroller = ShowRows(100, R"(dynamicSizing="true")");
    scroller.JumpTo(52);
    EXPECT_EQ(TopOf(53), 160);
    // Scrolling back by 100 brings in row 51, which turns out to be 160 high instead of the 100
    // assumed. The surplus must go upwards, so that row 52 still moves by exactly 100.
    input.Scroll(middle, 1);
    EXPECT_EQ(TopOf(52), 100);
    EXPECT_EQ(TopOf(51), -60);

    scroller.JumpTo(99, {1, 1});
    EXPECT_EQ(TopOf(99), 240);
    scroller.Reload();
    EXPECT_EQ(scroller.CellSize(51), 160);
    // Passing `false` drops the remembered sizes, so row 51 falls back to the size given by the
    // source.
    scroller.Reload(0, false);
    EXPECT_EQ(scroller.CellSize(51), 100);
}

TEST_F(RecyclingScrollerTest, InReverseTheFirstRowIsAtTheBottom) {
    RecyclingScroller& scroller = ShowRows(2, R"(reverse="true")");
    RunFrames(5);
    // The two rows take only 150 of the 400. Row 0 still lies at the lower edge, with its top at
    // 400 - 50.
    EXPECT_EQ(TopOf(0), 350);
    rows->count = 100;
    scroller.Reload();
    input.Drag(middle, middle - Vector2{0, 50});
    EXPECT_NEAR(scroller.ScrollPosition(), 50, 0.01f);
    EXPECT_NEAR(TopOf(1), 300, 0.01f);
}

TEST_F(RecyclingScrollerTest, PagesTurnWithASwipeButNotWithANudge) {
    rows->pageSize = 400;
    RecyclingScroller& scroller = ShowRows(5, R"(direction="horizontal" fullScreenCells="true")");
    // Each swipe starts from the page where the last one ended. Nudges of 20 in either direction
    // return to page 1, and the final swipe stays on page 0 because no page comes before it.
    for (const auto& [swipe, page] : {std::pair(-80.0f, 1), {-20, 1}, {20, 1}, {80, 0}, {150, 0}}) {
        input.Fling(middle, middle + Vector2{swipe, 0});
        RunFrames(30);
        EXPECT_EQ(scroller.ScrollPosition(), page * 400) << swipe;
    }
}

TEST_F(RecyclingScrollerTest, ARowMayCauseAReloadWhileItIsFilled) {
    RecyclingScroller& scroller = ShowRows(100);
    // The list shrinks to two rows while the jump to row 50 is still binding. The interrupted
    // filling must not add rows that no longer exist, and the view returns to the start, where row
    // 1 begins at 50.
    rows->onBind = [&] {
        rows->count = 2;
        scroller.Reload();
    };
    scroller.JumpTo(50);
    EXPECT_THAT(rows->bound, testing::SizeIs(2));
    EXPECT_EQ(TopOf(1), 50);
}

} // namespace
} // namespace Engine
