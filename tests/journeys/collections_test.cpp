#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

namespace Pellory {
namespace {

/// Shows whatever list it is given.
class EntriesPopulator final : public ViewWidgetPopulator {
public:
    void Show(const ValueList& entries) {
        widgetData["entries"] = entries;
        SetDirty();
    }

protected:
    void RuntimeSetup(const ValueList& args) override { Show(args); }
};

/// The kit's grids and tabs, in the modes that the other journeys do not use.
class CollectionsTest : public JourneyTest {
protected:
    CollectionsTest() { TypeRegistry::Instance().Add<EntriesPopulator>(); }

    void Open(const std::string& content, const ValueList& entries) {
        WriteData("views/entries.xml", "<Dialog populator='EntriesPopulator' title='Entries'>" + content + "</Dialog>");
        view = Present({"Entries", "dialog"}, entries);
    }

    void Reload(const ValueList& entries) {
        view->GetComponent<EntriesPopulator>()->Show(entries);
        player.Settle();
    }

    /// From `newest` down to 0, with a body of one, two or three lines.
    static ValueList Letters(int newest) {
        constexpr std::array bodies{"Hello", "Hello\nagain", "Hello\nonce\nmore"};
        const ValueList letters;
        for (int number = newest; number >= 0; --number) {
            letters.Add(ValueDictionary{
                {"name", Format("Letter {0}", number)}, {"body", bodies[number % 3]}, {"data_identifier", number}});
        }
        return letters;
    }

    RecyclingScroller& Scroller() const { return view->GetComponentInChildren<EnhancedGridWidget>()->Scroller(); }
    float HeightOf(std::string_view label) const { return player.Find(label).Position().y; }

    const std::string letter = "<Card><Text key='name'/><Text key='body'/></Card>";
    Handle<ViewController> view;
};

TEST_F(CollectionsTest, AReversedGridOfUnevenRowsStaysPutWhenEntriesArrive) {
    Open("<Grid name='Post' key='entries' reverse='true' dynamicSizing='true'><Cell>" + letter + "</Cell></Grid>",
         Letters(59));
    player.SaveScreenshot("grid_reversed");
    EXPECT_NEAR(Scroller().ScrollPosition(), 0, 0.5);
    EXPECT_LT(HeightOf("Letter 59"), HeightOf("Letter 58"));
    EXPECT_GT(Scroller().CellSize(0), Scroller().CellSize(1));
    EXPECT_GT(Scroller().CellSize(1), Scroller().CellSize(2));

    Scroller().JumpTo(30, {.cellOffset = 0.25f});
    player.Settle();
    const float before = HeightOf("Letter 28");
    Reload(Letters(63));
    EXPECT_NEAR(HeightOf("Letter 28"), before, 0.5);
}

TEST_F(CollectionsTest, APagedGridShowsOneEntryAndTurnsToTheNext) {
    Open("<Grid name='Post' key='entries' paged='true' gap='0' padding='0'><Cell height='1'>" + letter +
             "</Cell></Grid>",
         Letters(3));
    const float page = Scroller().GetRectTransform().Height();
    EXPECT_FLOAT_EQ(Scroller().CellSize(0), page);
    EXPECT_FALSE(player.Sees("Letter 2"));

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
    const auto tab = [](const char* title, int newest) {
        return ValueDictionary{{"tab_title", title},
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

    // The hidden page catches up when it is chosen again.
    Reload({tab("Inbox", 1), tab("Sent", 41)});
    player.Tap("Inbox");
    EXPECT_TRUE(player.Sees("Letter 0"));
    EXPECT_FALSE(player.Sees("Letter 20"));
    EXPECT_FALSE(player.Sees("Letter 40"));
}

} // namespace
} // namespace Pellory
