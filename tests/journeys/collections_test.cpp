/*
 * Shows grids and tabs in a real dialog and checks them through simulated input, scroll positions
 * and visible texts. A test writes its layout as XML, opens it with a list of entries, and then
 * passes new lists to the populator to see what a refresh keeps or changes. The dialog must be
 * opened first, because the helpers work on the view that opening stores. Most lists hold numbered
 * letters with the newest first, so the letter at index i has the number newest - i.
 */
#include "engine/canvas/rect_transform.h"
#include "engine/controls/slider.h"
#include "engine/controls/toggle.h"
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

namespace Pellory {
namespace {

/// Shows the list that a test passes to it.
class EntriesPopulator final : public ViewWidgetPopulator {
public:
    void Show(const ListRef& entries) {
        widgetData["entries"] = entries;
        // The list may be the same object as before with changed content, so the view is marked as
        // changed in any case.
        SetDirty();
    }

    /// Shows the list again in every frame, like a view whose content changes all the time.
    void ShowInEveryFrame(const ListRef& entries) { StartRoutine(KeepShowing(entries)); }

protected:
    void RuntimeSetup(const ListRef& args) override { Show(args); }

private:
    // Takes the list by value, since the coroutine goes on after its caller has returned and needs
    // its own reference to the list.
    Routine KeepShowing(ListRef entries) {
        for (;; co_await NextFrame())
            Show(entries);
    }
};

/// Tests grids and tabs in less common modes, such as reversed and paged grids.
class CollectionsTest : public JourneyTest {
protected:
    // The layouts name the populator in an attribute, so its type has to be registered before a
    // dialog is opened.
    CollectionsTest() { TypeRegistry::Instance().Add<EntriesPopulator>(); }

    void Open(const std::string& content, const ListRef& entries) {
        // The file name and the address belong together: entries.xml is presented as "Entries",
        // just as letters_page.xml is loaded as "LettersPage" further down.
        WriteData("views/entries.xml", "<Dialog populator='EntriesPopulator' title='Entries'>" + content + "</Dialog>");
        view = Present({"Entries", "dialog"}, entries);
    }

    void Reload(const ListRef& entries) {
        view->GetComponent<EntriesPopulator>()->Show(entries);
        player.Settle();
    }

    /// Returns letters with the numbers from `newest` down to 0. Their bodies have one, two or three lines.
    static ListRef Letters(int newest) {
        constexpr std::array bodies{"Hello", "Hello\nagain", "Hello\nonce\nmore"};
        const ListRef letters;
        for (int number = newest; number >= 0; --number) {
            // The body depends on the number and not on the position, so a letter keeps its size
            // and its identifier when newer ones are put before it.
            letters.Add(DictionaryRef{
                {"name", Format("Letter {0}", number)}, {"body", bodies[number % 3]}, {"data_identifier", number}});
        }
        return letters;
    }

    RecyclingScroller& Scroller() const { return view->GetComponentInChildren<EnhancedGridWidget>()->Scroller(); }
    // Larger values are higher up on the screen.
    float HeightOf(std::string_view label) const { return player.Find(label).Position().y; }

    const std::string letter = "<Card><Text key='name'/><Text key='body'/></Card>";
    Handle<ViewController> view;
};

TEST_F(CollectionsTest, AReversedGridOfUnevenRowsStaysPutWhenEntriesArrive) {
    Open("<Grid name='Post' key='entries' reverse='true' dynamicSizing='true'><Cell>" + letter + "</Cell></Grid>",
         Letters(59));
    player.SaveScreenshot("grid_reversed");
    EXPECT_NEAR(Scroller().ScrollPosition(), 0, 0.5);
    // In a reversed grid the newest letter is at the bottom, where the scroll position is 0.
    EXPECT_LT(HeightOf("Letter 59"), HeightOf("Letter 58"));
    // Letters 59, 58 and 57 leave the remainders 2, 1 and 0 when divided by 3, so they have three,
    // two and one lines.
    EXPECT_GT(Scroller().CellSize(0), Scroller().CellSize(1));
    EXPECT_GT(Scroller().CellSize(1), Scroller().CellSize(2));

    // Index 30 is letter 29, so letter 28 is next to it and in view. The four new letters move
    // letter 28 from index 31 to 35, and the grid has to make up for their height to keep it in
    // place.
    Scroller().JumpTo(30, {.cellOffset = 0.25f});
    player.Settle();
    const float before = HeightOf("Letter 28");
    Reload(Letters(63));
    EXPECT_NEAR(HeightOf("Letter 28"), before, 0.5);
}

TEST_F(CollectionsTest, ARefreshInEveryFrameDisturbsNothing) {
    const ListRef letters = Letters(59);
    for (const Value& entry : letters) {
        entry.AsDictionary()["stamps"] = DictionaryRef{{"min_value", 0}, {"max_value", 99}, {"value", 0}};
        entry.AsDictionary()["reply"] = "";
        entry.AsDictionary()["is_urgent"] = false;
    }
    Open("<Grid name='Post' key='entries'><Cell height='500'>" + letter +
             "<Input name='Reply' key='reply'/><Toggle label='Urgent' key='is_urgent'/>"
             "<Slider name='Stamps' key='stamps' steppers='true'/></Cell></Grid>",
         letters);
    // From here on the cells are filled again in every frame, while the player is still using
    // their controls.
    view->GetComponent<EntriesPopulator>()->ShowInEveryFrame(letters);
    player.Type("Reply", "Dear");
    // Types on without selecting the field again, so this fails if a refresh takes away the focus
    // or the text.
    player.input.Type(" Willow");
    EXPECT_TRUE(player.SeesInCell("Letter 59", "Dear Willow"));
    player.Tap("Urgent");
    EXPECT_TRUE(Scroller().ActiveCell(0)->GetComponentInChildren<Toggle>()->IsOn());

    const Vector2 more = InputDriver::PointOf(player.Find("More"));
    player.input.Press(more);
    // The slider starts at 0 and has to get past 4 during one press, so the button must keep
    // repeating although its cell is refreshed.
    player.Advance(1);
    player.input.Release(more);
    EXPECT_GT(Scroller().ActiveCell(0)->GetComponentInChildren<Slider>()->GetValue(), 4);
    player.SaveScreenshot("grid_refreshed");

    const Vector2 name = InputDriver::PointOf(player.Find("Letter 58"));
    player.input.Fling(name, name + Vector2{0, 150});
    // Measures from the moment of release, so that the next check covers only the movement that
    // continues by itself.
    const float released = Scroller().ScrollPosition();
    player.Advance(0.5);
    EXPECT_GT(Scroller().ScrollPosition(), released + 100);
}

TEST_F(CollectionsTest, ARowOfCardsScrollsSidewaysAndLeavesTheRestToItsList) {
    const ListRef shelves;
    for (int shelf = 0; shelf < 9; ++shelf)
        shelves.Add(DictionaryRef{{"letters", Letters(20)}});
    Open("<Grid name='Shelves' key='entries'><Cell height='300'><Grid name='Shelf' key='letters' "
         "direction='horizontal'><Cell width='200'>" +
             letter + "</Cell></Grid></Cell></Grid>",
         shelves);
    // Searching from within the second cell finds the scroller of that shelf and not the outer
    // one.
    const auto shelf = Scroller().ActiveCell(1)->GetComponentInChildren<RecyclingScroller>();
    const Vector2 point = InputDriver::PointOf(shelf->Node());
    // Both drags start at the same point on the shelf. Only their direction decides whether the
    // shelf or the list around it moves.
    player.input.Drag(point, point + Vector2{-150, 0});
    EXPECT_GT(shelf->ScrollPosition(), 100);
    EXPECT_EQ(Scroller().ScrollPosition(), 0);
    player.input.Drag(point, point + Vector2{0, 150});
    EXPECT_GT(Scroller().ScrollPosition(), 100);
}

TEST_F(CollectionsTest, APagedGridShowsOneEntryAndTurnsToTheNext) {
    // Without gap and padding, entry n starts at exactly n pages. The cell fills the grid's
    // height, whatever the 1 in the layout suggests.
    Open("<Grid name='Post' key='entries' paged='true' gap='0' padding='0'><Cell height='1'>" + letter +
             "</Cell></Grid>",
         Letters(3));
    const float page = Scroller().GetRectTransform().Height();
    EXPECT_FLOAT_EQ(Scroller().CellSize(0), page);
    EXPECT_FALSE(player.Sees("Letter 2"));

    // Scrolls part of the way and leaves time for the grid to come to rest on a page. The reload
    // must not turn it back to letter 3.
    player.Scroll("Post", 200);
    player.Advance(1);
    Reload(Letters(3));
    EXPECT_NEAR(Scroller().ScrollPosition(), page, 0.5);
    EXPECT_TRUE(player.Sees("Letter 2"));
    EXPECT_FALSE(player.Sees("Letter 3"));
}

TEST_F(CollectionsTest, TabsAndTheirPagesLoadByAddress) {
    WriteData("views/letters_page.xml",
              "<Page><Grid key='letters'><Cell height='200'>" + letter + "</Cell></Grid></Page>");
    // The entry of a tab is also the data of its page, which is why the page's grid finds its
    // letters in it.
    const auto tab = [](const char* title, int newest) {
        return DictionaryRef{{"tab_title", title},
                             {"tab_prefab", "Kit/Tab"},
                             {"tab_page_prefab", "LettersPage"},
                             {"letters", Letters(newest)}};
    };
    Open("<Tabs key='entries'/>", {tab("Inbox", 20), tab("Sent", 40)});
    player.WaitFor("Letter 20");
    player.Tap("Sent");
    player.WaitFor("Letter 40");
    player.SaveScreenshot("tabs_by_address");
    EXPECT_FALSE(player.Sees("Letter 20"));

    // The hidden page only shows its new entries when the player selects it again.
    Reload({tab("Inbox", 1), tab("Sent", 41)});
    player.Tap("Inbox");
    // The old list had a letter 0 too, but far below letter 20. Seeing it at once means that the
    // page shows the short new list.
    EXPECT_TRUE(player.Sees("Letter 0"));
    EXPECT_FALSE(player.Sees("Letter 20"));
    EXPECT_FALSE(player.Sees("Letter 40"));
}

TEST_F(CollectionsTest, ATabIsHiddenWhileItHasNoEntry) {
    const ListRef tabs{DictionaryRef{{"tab_title", "Inbox"}, {"name", "Received"}},
                       DictionaryRef{{"tab_title", "Sent"}, {"name", "Written"}}};
    const std::string page = "<Page><Text key='name'/></Page>";
    // Tabs, pages and entries are matched by position: the second entry belongs to the second tab
    // and the second page.
    Open("<Tabs key='entries'><Tab slot='tabs'/><Tab slot='tabs'/>" + page + page + "</Tabs>", tabs);
    player.Tap("Sent");
    // Removes the entry of the tab that is selected, so the selection has to move to the remaining
    // one.
    Reload({tabs[0]});
    EXPECT_FALSE(player.Sees("Sent"));
    EXPECT_TRUE(player.Sees("Received"));
    Reload(tabs);
    // The tab must be usable again once its entry is back.
    player.Tap("Sent");
    EXPECT_TRUE(player.Sees("Written"));
    EXPECT_FALSE(player.Sees("Received"));
}

} // namespace
} // namespace Pellory
