/*
 * Feeds lists of data to widgets that build nodes from them, and reads the resulting texts to see
 * which entry each node shows. The layouts are assembled from short XML strings, and the populator
 * passes the data on. Assets stay pending until a test completes them, so it can choose the order
 * in which loads arrive. The grid tests add scrolling and the reuse of rows, and the tab tests add
 * pages that are loaded when their tab is chosen.
 */
#include "engine/controls/slider.h"
#include "engine/controls/toggle.h"
#include "engine/text/text.h"
#include "tests/ui/widgets/widget_fixture.h"
#include "ui/widgets/collections/enhanced_grid_cell_widget.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"
#include "ui/widgets/collections/grid_widget_event_type.h"
#include "ui/widgets/collections/list_widget.h"
#include "ui/widgets/collections/prefab_widget.h"
#include "ui/widgets/collections/tab_group_widget.h"
#include "ui/widgets/collections/widget_data_sorter.h"
#include "ui/widgets/collections/widget_data_sorter_config.h"

namespace Nuvo {
namespace {

using testing::AllOf, testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::SizeIs,
    testing::StartsWith;

// This text shows the `name` of the entry that its node belongs to, which is how the tests tell
// the nodes apart.
const std::string label = "<Component of='Text'/><PlainTextWidget key='name'/>";
// The inner node is the template that the list copies for its items.
const std::string list = "<Node name='list'><ListWidget key='items'/><Node>" + label + "</Node></Node>";

/// Returns entries with the numbers from `first` to `end - 1`. The name and the identifier of each are its number.
ListRef Numbered(int first, int end) {
    // The constant is the reference, not the list, which can still be filled. For example, the
    // numbers 3 and 6 give the entries 3, 4 and 5.
    const ListRef entries;
    for (int number = first; number < end; ++number)
        entries.Add(DictionaryRef{{"name", number}, {"data_identifier", number}});
    return entries;
}

class CollectionTest : public WidgetTest {
protected:
    void FeedItems(const ListRef& items) {
        // The list itself is put into the data, not a copy parsed from JSON, so a test can change
        // its entries later. The empty object changes no key but makes the widgets read the data
        // again.
        populator->widgetData["items"] = items;
        Feed("{}");
    }
};

TEST_F(CollectionTest, AListReusesItsItemsAndKeepsThemInOrder) {
    Show(list);
    for (const int count : {5, 3, 1, 4})
        FeedItems(Numbered(0, count));
    EXPECT_THAT(TextsIn("list"), ElementsAre("0", "1", "2", "3"));
    // One child is the template, and five are the items that the longest list needed. Shorter
    // lists leave the surplus items in place, without a visible text, for later use.
    EXPECT_EQ(NodeAt("list").ChildCount(), 1 + 5);

    // An object instead of a list is an error and leaves no old items on screen.
    Feed(R"({"items": {}})");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("data at items is not a list of object!")));
    EXPECT_THAT(TextsIn("list"), IsEmpty());
}

TEST_F(CollectionTest, ASorterOrdersAndFiltersTheListInPlace) {
    Show(list);
    const Ref<WidgetDataSorterConfig> config = New<WidgetDataSorterConfig>();
    config->sorterKeys = {{"kind", WidgetDataSorterType::Text}, {"level", WidgetDataSorterType::Numeral}};
    const Handle<WidgetDataSorter> sorter = WidgetDataSorter::SetupData{&At<ListWidget>("list"), config}.Setup();
    sorter->SetFilterKey("name");
    const auto shownBy = [&](const char* key, bool ascending, const char* filter) {
        sorter->SetSortKey(key);
        sorter->SetOrdering(ascending);
        sorter->SetFilterValue(filter);
        // The sorter changes the list that it is given, so each call needs a fresh one. Otherwise
        // entries removed by an earlier filter would be missing.
        Feed(R"({"items": [{"name": "Sword", "kind": "a", "level": 10}, {"name": "Axe", "kind": "b"},
                           {"name": "Longsword", "kind": "A", "level": "2"}]})");
        return Join(TextsIn("list"), " ");
    };
    // The level "2" is text but is compared as a number, so it comes before 10. The entry without
    // a level comes last, and first in descending order. A blank filter keeps everything.
    EXPECT_EQ(shownBy("level", true, " "), "Longsword Sword Axe");
    EXPECT_EQ(shownBy("level", false, ""), "Axe Sword Longsword");
    // "A" comes before "a", and both come before "b".
    EXPECT_EQ(shownBy("kind", true, ""), "Longsword Sword Axe");
    // The filter ignores case and matches within a word, so "sw" finds both swords. Without a sort
    // key, descending order turns the order of the data around.
    EXPECT_EQ(shownBy("", false, "sw"), "Longsword Sword");
    EXPECT_THAT(sorter->DryRunUpdateCollection({}, {}, "long"), SizeIs(1));
    // The two entries are left from the filter "sw". The dry run returned a single one but did not
    // touch the data.
    EXPECT_EQ(populator->widgetData["items"].AsList().Count(), 2);
}

TEST_F(CollectionTest, ASlotShowsTheLastAddressAskedForOrItsFallback) {
    WriteData("views/a.xml", "<Node><WidgetModel/>" + label + "</Node>");
    WriteData("views/b.xml", "<Node><WidgetModel/><Component of='Text' text='b'/></Node>");
    Show(
        R"(<Node name="slot"><PrefabWidget key="main" fallbackKey="spare" shareModel="true"/><Node><Component of='Text'/></Node></Node>)");
    PrefabWidget& slot = At<PrefabWidget>("slot");
    Feed(R"({"main": "A", "spare": "B", "name": "a"})");
    assets->CompleteAll();
    Feed(R"({"main": "B"})");
    // A is still on display while B loads, so asking for A again needs no load. When B arrives, it
    // is no longer wanted and must not replace A.
    Feed(R"({"main": "A"})");
    slot.Setup();
    EXPECT_THAT(assets->Pending(), ElementsAre("B"));
    assets->CompleteAll();
    RunFrames();
    EXPECT_THAT(TextsIn("slot"), ElementsAre("a"));

    // The listener takes the old node over at once, so the slot leaves it where it is. That is why
    // both texts are there in the end: "a" from the old node and "b" from the fallback, as the new
    // address can't be loaded.
    slot.onWillRemove.Add([](Handle<SceneNode>, Callback<> takeOver) { takeOver(); });
    Feed(R"({"main": "Nowhere"})");
    assets->CompleteAll();
    RunFrames();
    EXPECT_THAT(TextsIn("slot"), ElementsAre("a", "b"));
}

class GridTest : public CollectionTest {
protected:
    /// Shows a grid in which three rows, each 100 high, are in view.
    void ShowGrid(const std::string& rows) {
        Show("<Node name='grid'><EnhancedGridWidget key='items'/><RectTransform size='300 300'/>" + rows + "</Node>");
    }
    // The first template holds three cells and also serves two other identifiers. The second is a
    // simple row, which is itself the cell of a single entry. Entries that name no identifier get
    // the first template.
    void ShowTriples() {
        std::string cells;
        for (const std::string side : {"left", "center", "right"})
            cells += "<Node><RectTransform anchor='" + side +
                     "'/><EnhancedGridCellWidget call='on_call'/><Component of='Button'/>" + label + "</Node>";
        ShowGrid(
            "<Node><EnhancedGridRow cellIdentifier='triple' alsoFor='treble, trio'/>" + cells + "</Node><Node>" +
            label +
            "<Component of='Button'/><EnhancedGridRow cellIdentifier='heading' mode='simple' call='on_call'/></Node>");
    }
    EnhancedGridWidget& Grid() const { return At<EnhancedGridWidget>("grid"); }
};

TEST_F(GridTest, GroupsEntriesByTemplateAndReportsTheTappedOne) {
    ShowTriples();
    const ListRef items = Numbered(0, 6);
    // The entries 0 to 2 share a row, since "trio" leads to the same template. Entry 3 has a row
    // to itself because entry 4 needs another template, and entry 5 has none but still takes up a
    // row.
    items[1].AsDictionary()["cell_identifier"] = "trio";
    items[4].AsDictionary()["cell_identifier"] = "heading";
    items[5].AsDictionary()["cell_identifier"] = "unknown";
    FeedItems(items);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("There is no row prefab with cell identifier unknown")));
    std::vector<std::string> keys;
    for (int row = 0; row < Grid().Scroller().CellCount(); ++row)
        keys.push_back(*Grid().Scroller().CellDataKey(row));
    EXPECT_THAT(keys, ElementsAre("0-2", "3", "4", "5"));
    // The two empty texts are the cells that the row of entry 3 has left over.
    EXPECT_THAT(TextsIn("grid"), ElementsAre("0", "1", "2", "3", "", "", "4"));
    EXPECT_THROW(Grid().JumpToDataIndex(6), ArgumentOutOfRangeError);

    input.Tap(Grid().GetCellViewAtDataIndex(2)->Node());
    // This is one of the empty cells. Tapping it must not cause a call, so only the entries 2 and
    // 4 are reported.
    input.Tap(Grid().Scroller().ActiveCell(1)->Node().Child(1));
    input.Tap(Grid().Scroller().ActiveCell(2)->Node());
    EXPECT_THAT(TakeCalls(), ElementsAre("[2]", "[4]"));
}

TEST_F(GridTest, KeepsItsPlaceAcrossReloadsAndScrollsOnRequest) {
    ShowTriples();
    // There is no data yet, so the request has to wait for it. Entry 10 is in row 10 / 3 = 3,
    // which begins at 300.
    populator->EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_INDEX, {10});
    FeedItems(Numbered(30, 330));
    RecyclingScroller& scroller = Grid().Scroller();
    EXPECT_EQ(scroller.ScrollPosition(), 300);

    scroller.SetScrollPosition(1025);
    // Six new entries in front make two more rows, so the position grows by 200 to keep the same
    // entries in view.
    FeedItems(Numbered(24, 330));
    EXPECT_FLOAT_EQ(scroller.ScrollPosition(), 1225);
    // From 1225 to 1525 the rows 12 to 15 are in view, at least in part. Their entries are 36 to
    // 47, and as the numbers begin at 24, these are 60 to 71.
    EXPECT_THAT(TextsIn("grid"), AllOf(SizeIs(12), Contains("60"), Contains("71")));

    for (const auto& [event, position] :
         {std::pair(GridWidgetEventType::SCROLL_TO_INDEX, 300), {GridWidgetEventType::SCROLL_TO_TOP, 0}}) {
        scroller.SetScrollPosition(1225);
        populator->EmitWidgetEvent(event, {10});
        Feed("{}");
        EXPECT_EQ(scroller.ScrollPosition(), position);
    }
    scroller.SetScrollPosition(1225);

    const float share = scroller.NormalizedScrollPosition();
    // None of the earlier identifiers is left, so there is no entry to hold on to. The grid then
    // keeps the same share of the way instead.
    FeedItems(Numbered(1000, 1060));
    EXPECT_NEAR(scroller.NormalizedScrollPosition(), share, 1e-4);
    FeedItems({});
    EXPECT_THAT(TextsIn("grid"), IsEmpty());
}

TEST_F(GridTest, KeepsItsPlaceAtTheSecondOfTwoEqualEntries) {
    ShowTriples();
    const ListRef items = Numbered(0, 180);
    // Entries 0 and 60 now have the same identifier. At 2025 the top row is row 20, which begins
    // with entry 60. If the grid looked for the first match, it would jump to the top of the list.
    items[0].AsDictionary()["data_identifier"] = 60;
    for (int reload = 0; reload < 2; ++reload) {
        FeedItems(items);
        Grid().Scroller().SetScrollPosition(2025);
    }
    FeedItems(items);
    EXPECT_FLOAT_EQ(Grid().Scroller().ScrollPosition(), 2025);
}

TEST_F(GridTest, AReversedOneFollowsItsFirstEntryUntilItIsScrolledAway) {
    ShowTriples();
    Grid().reverseScrollerMode = true;
    // The grid has already been shown in the normal direction, so it is set up again after the
    // change.
    Grid().Setup();
    RecyclingScroller& scroller = Grid().Scroller();
    FeedItems(Numbered(30, 330));
    // One new row arrives while the grid is at its start, and it stays there to show the new
    // entries.
    FeedItems(Numbered(27, 330));
    EXPECT_EQ(scroller.ScrollPosition(), 0);
    scroller.SetScrollPosition(50);
    // Now it has been scrolled away by 50, so another row in front moves it by 100 and what is in
    // view stays.
    FeedItems(Numbered(24, 330));
    EXPECT_FLOAT_EQ(scroller.ScrollPosition(), 150);
}

TEST_F(GridTest, ARowInViewGoesWithItsEntryWhileItIsHeld) {
    ShowGrid("<Node><Image/><Component of='Button'/>" + label + "<EnhancedGridRow mode='simple'/></Node>");
    FeedItems(Numbered(5, 40));
    // Each row holds one entry here, so this one shows the number 6.
    const Handle<ScrollerCell> row = Grid().Scroller().ActiveCell(1);
    input.Press(InputDriver::PointOf(row->Node()));
    FeedItems(Numbered(3, 40));
    // Two entries have come in front, which moves number 6 from index 1 to 3. Its row must be the
    // same object, or the press would be lost while the finger is still down.
    EXPECT_EQ(Grid().Scroller().ActiveCell(3), row);
    EXPECT_TRUE(row->GetComponent<Selectable>()->IsPressed());

    const ListRef others = Numbered(3, 6);
    // Number 6 is gone. Its row may now serve another entry, so it must not carry the press over
    // to that one.
    FeedItems(others);
    EXPECT_FALSE(row->GetComponent<Selectable>()->IsPressed());
    EXPECT_THAT(TextsIn("grid"), testing::UnorderedElementsAre("3", "4", "5"));
}

TEST_F(GridTest, ARowTakesItsOwnStateAndDoesNotCallBackForIt) {
    ShowGrid(R"(<Node><EnhancedGridRow mode="simple"/>
        <Node name="on"><Component of="Toggle"/><ToggleWidget key="on" call="on_call"/></Node>
        <Node name="amount"><Component of="Slider"/><SliderWidget key="range" call="on_call"/></Node>
        <Node><InputField/><InputWidget key="name" changeCall="on_call"/><Node><Component of="Text"/></Node></Node>
      </Node>)");
    const ListRef items = Numbered(0, 100);
    for (int index = 0; index < 100; ++index) {
        items[index].AsDictionary()["on"] = index % 2 == 0;
        // The ranges differ from entry to entry, for example 0 to 9 and 50 to 59. A row that
        // passes from one to the other has to change its limits and its value, and none of this
        // may look like an input by the player.
        items[index].AsDictionary()["range"] =
            DictionaryRef{{"min_value", index}, {"max_value", index + 9}, {"value", index + 1}};
    }
    FeedItems(items);
    const auto sliderOf = [&](int index) {
        return Grid().Scroller().ActiveCell(index)->Node().Find("amount")->GetComponent<Slider>();
    };
    // This is the only change that counts as the player's, and so the only one that is called
    // back.
    sliderOf(1)->SetValue(7);
    // At 5000 the first rows are far out of view and have been used for other entries.
    for (const float position : {150.0f, 5000.0f, 0.0f}) {
        Grid().Scroller().SetScrollPosition(position);
        RunFrames();
    }
    FeedItems(items);
    EXPECT_EQ(sliderOf(0)->GetValue(), 1);
    // The entry was made with the value 2, but the player's 7 must return with it, although its
    // row has been in use elsewhere.
    EXPECT_EQ(sliderOf(1)->GetValue(), 7);
    EXPECT_FALSE(Grid().Scroller().ActiveCell(1)->GetComponentInChildren<Toggle>()->IsOn());
    EXPECT_THAT(TakeCalls(), ElementsAre("[7.0]"));
}

TEST_F(GridTest, ARowThatIsUsedAgainReadsNothingOfItsLastEntry) {
    ShowGrid("<Node><EnhancedGridRow cellIdentifier='card' mode='simple'/>" + list + "</Node>");
    const ListRef rewards = Numbered(0, 2), cards{DictionaryRef{{"items", rewards}}};
    FeedItems(cards);
    // The empty list gives the row up, and the next one uses it again.
    FeedItems({});
    // The card keeps the same list object, but its entries change.
    rewards.Clear();
    rewards.Add(DictionaryRef{{"name", "Timber"}});
    FeedItems(cards);
    EXPECT_THAT(TextsIn("grid"), ElementsAre("Timber"));
    EXPECT_THAT(log.TakeErrors(), IsEmpty());
}

TEST_F(GridTest, AnEditEndsWhenItsRowScrollsAway) {
    ShowGrid(R"(<Node><Image/><EnhancedGridRow mode="simple"/><InputField/>
        <InputWidget endEditCall="on_call"/><Node><Component of="Text"/></Node></Node>)");
    FeedItems(Numbered(0, 100));
    input.Tap(Grid().Scroller().ActiveCell(1)->Node());
    input.Type("Willow");
    // The edit was never confirmed. When its row leaves, the typed text is still reported, once,
    // instead of being lost or passing to the next entry of that row.
    Grid().Scroller().SetScrollPosition(5000);
    EXPECT_THAT(TakeCalls(), ElementsAre(R"(["Willow"])"));
}

TEST_F(GridTest, PooledRowsChangeACellOnlyForAnotherType) {
    // The object type is what `sub_cell_identifier` asks for. The pool tells its objects apart by
    // it.
    const auto cell = [](const std::string& type) {
        return "<Node name='" + type + "'><PoolableObject objectType='" + type + "'/><EnhancedGridCellWidget/></Node>";
    };
    WriteData("views/hero.xml", cell("hero"));
    WriteData("views/item.xml", cell("item"));
    ShowGrid(R"(<Node><EnhancedGridRow usesObjectPool="true" cellCount="2"/></Node>
                <Node><ObjectPool typed="true" grows="true" typedPooledObjects="Hero, Item"/></Node>)");
    Feed(R"({"items": [{}, {"sub_cell_identifier": "item"}]})");
    const Handle<EnhancedGridCellWidget> second = Grid().GetCellViewAtDataIndex(1);
    // Entry 0 now asks for an item, so its cell is exchanged. Entry 1 asks for the same type as
    // before and keeps its cell.
    Feed(R"({"items": [{"sub_cell_identifier": "item", "n": 5}, {"sub_cell_identifier": "item"}]})");
    const Handle<EnhancedGridCellWidget> first = Grid().GetCellViewAtDataIndex(0);
    EXPECT_THAT(first->Name(), StartsWith("item"));
    EXPECT_EQ(first->GetModel()->Item("n"), 5);
    // The new cell takes the place of the old one, which has left the row: two cells are there,
    // not three.
    EXPECT_EQ(first->Node().SiblingIndex(), 0);
    EXPECT_EQ(Grid().GetCellViewAtDataIndex(1), second);
    EXPECT_EQ(second->Node().Parent()->ChildCount(), 2);
}

class TabTest : public CollectionTest {
protected:
    // Without arguments, the tabs and pages are loaded from the addresses that the entries name.
    // With them, they are already in the layout, and the entries need no addresses.
    void ShowTabs(const std::string& tabs = "", const std::string& pages = "") {
        for (const std::string n : {"0", "1", "2"}) {
            WriteData("views/tab" + n + ".xml", "<Node><TabWidget/><Component of='Toggle'/>" + label + "</Node>");
            WriteData("views/page" + n + ".xml", "<Node><TabPageWidget/>" + label + "</Node>");
        }
        Show("<TabGroupWidget key='items' call='on_call' startingPageKey='start'/><Node name='header'>" + tabs +
             "</Node><Node name='pages'>" + pages + "</Node>");
    }
    void FeedTabs(int count, const std::string& pagePrefix = "Page") {
        const ListRef items = Numbered(0, count);
        for (int n = 0; n < count; ++n) {
            items[n].AsDictionary()["tab_prefab"] = "Tab" + std::to_string(n);
            items[n].AsDictionary()["tab_page_prefab"] = pagePrefix + std::to_string(n);
        }
        // The choice begins with the second tab, so that a test can tell it from the default,
        // which is the first.
        populator->widgetData["start"] = 1;
        FeedItems(items);
    }
    Toggle& Tab(int index) const { return *NodeAt("header").Child(index).GetComponent<Toggle>(); }
};

TEST_F(TabTest, ShowsOnePageWhateverOrderTheLoadsCompleteIn) {
    ShowTabs();
    FeedTabs(3);
    // The page arrives before its tab, and the tabs arrive last to first. The header must still
    // follow the order of the entries.
    for (const char* address : {"Page1", "Tab2", "Tab1", "Tab0"})
        assets->Complete(address);
    FeedTabs(3);
    // Only the page of the chosen tab has been loaded, and feeding the same tabs again requests
    // nothing.
    EXPECT_THAT(assets->Pending(), IsEmpty());
    EXPECT_THAT(TextsIn("header"), ElementsAre("0", "1", "2"));
    EXPECT_TRUE(Tab(1).IsOn());

    // The page of this tab has yet to load, so the old one stays on display. The test returns to
    // tab 1 before it arrives, and the late page must stay hidden.
    Tab(2).SetIsOn(true);
    EXPECT_THAT(TextsIn("pages"), ElementsAre("1"));
    Tab(1).SetIsOn(true);
    assets->CompleteAll();
    EXPECT_THAT(TextsIn("pages"), ElementsAre("1"));
    Tab(2).SetIsOn(true);
    // The data still names 1 as the start, but this must not undo the player's choice.
    FeedTabs(3);
    EXPECT_THAT(TextsIn("pages"), ElementsAre("2"));
    // The call goes with a change of the page: once for the start and once for the last choice.
    // The detour to tab 2 and back showed no other page and so isn't reported.
    EXPECT_THAT(TakeCalls(), ElementsAre("[1]", "[2]"));

    FeedTabs(2);
    EXPECT_THAT(TextsIn("header"), ElementsAre("0", "1"));
    EXPECT_THAT(TextsIn("pages"), ElementsAre("1"));
    EXPECT_TRUE(Tab(1).IsOn());
}

TEST_F(TabTest, AChosenTabShowsThePageThatItsEntryNamesNow) {
    ShowTabs();
    WriteData("views/other1.xml", "<Node><TabPageWidget/><Component of='Text' text='other'/></Node>");
    FeedTabs(2);
    assets->CompleteAll();
    Tab(0).SetIsOn(true);
    assets->CompleteAll();
    // The page of tab 1 has been loaded from its earlier address. When the tab is chosen again,
    // that page must not be reused, since its entry now names another.
    populator->widgetData["items"].AsList()[1].AsDictionary()["tab_page_prefab"] = "Other1";
    Feed("{}");
    Tab(1).SetIsOn(true);
    assets->CompleteAll();
    EXPECT_THAT(TextsIn("pages"), ElementsAre("other"));
}

TEST_F(TabTest, APageThatFailsToLoadStillLeavesTheTabs) {
    ShowTabs();
    FeedTabs(2, "Nowhere");
    assets->CompleteAll();
    EXPECT_THAT(TextsIn("header"), ElementsAre("0", "1"));
    // After the failure, the same tabs get addresses that exist. The group has to try again rather
    // than stay without a page.
    FeedTabs(2);
    assets->CompleteAll();
    EXPECT_THAT(TextsIn("pages"), ElementsAre("1"));
}

TEST_F(TabTest, TabsAndPagesMayBeWrittenInPlace) {
    const std::string tab = "<Node><TabWidget/><Component of='Toggle'/></Node>";
    const std::string page = "<Node><TabPageWidget/>" + label + "</Node>";
    ShowTabs(tab + tab, page + page);
    // These entries set no start, so the first tab is chosen. The call reports the index, 0, not
    // the number 7 of the entry.
    FeedItems(Numbered(7, 9));
    EXPECT_THAT(TextsIn("pages"), ElementsAre("7"));
    Tab(1).SetIsOn(true);
    EXPECT_THAT(TextsIn("pages"), ElementsAre("8"));
    EXPECT_THAT(TakeCalls(), ElementsAre("[0]", "[1]"));
}

TEST_F(TabTest, TheChosenTabStaysWhenOthersComeAndGo) {
    const std::string tab = "<Node><TabWidget/><Component of='Toggle'/></Node>";
    const std::string page = "<Node><TabPageWidget/>" + label + "</Node>";
    ShowTabs(tab + tab + tab, page + page + page);
    // Each feed makes new dictionaries, so the chosen tab can only be recognised by what its entry
    // contains, not by the object or the index.
    const auto feed = [this](const std::vector<std::string>& titles) {
        const ListRef items;
        for (const std::string& title : titles)
            items.Add(DictionaryRef{{"tab_title", title}, {"name", title}});
        FeedItems(items);
    };
    feed({"hall", "kitchen", "study"});
    Tab(1).SetIsOn(true);
    feed({"kitchen", "study"});
    EXPECT_THAT(TextsIn("pages"), ElementsAre("kitchen"));
    EXPECT_TRUE(Tab(0).IsOn());
    feed({"hall", "garden", "kitchen"});
    EXPECT_THAT(TextsIn("pages"), ElementsAre("kitchen"));
    EXPECT_TRUE(Tab(2).IsOn());
    // The chosen entry is gone and its index 2 no longer exists, so the last tab that remains is
    // chosen.
    feed({"hall", "garden"});
    EXPECT_THAT(TextsIn("pages"), ElementsAre("garden"));
}

TEST_F(TabTest, ALoneTabMayBeLeftOut) {
    ShowTabs();
    NodeAt("header").Parent()->GetComponent<TabGroupWidget>()->hidesLoneTab = true;
    // The start names tab 1, which doesn't exist in the first round, so page 0 is shown. The later
    // rounds keep this choice even when there are two tabs.
    for (const int count : {1, 2, 1}) {
        FeedTabs(count);
        assets->CompleteAll();
        EXPECT_EQ(NodeAt("header").IsActiveSelf(), count > 1);
        EXPECT_THAT(TextsIn("pages"), ElementsAre("0"));
    }
}

TEST_F(CollectionTest, AnItemFirstShownWithAReusedRowLeavesTheScreenItsData) {
    Show(R"(<Node name="Title"><Component of="Text"/><PlainTextWidget key="title"/></Node>
        <Node name="Part"><Node name="Rows"><ListWidget key="rows"/><Node name="Row">
          <Node name="Items"><ListWidget key="items"/><Node name="Item"/></Node>
        </Node></Node></Node>)");
    Feed(R"({"title": "1", "rows": [{"items": [{}]}]})");
    NodeAt("Part").SetActive(false);
    // The row gets its second item while this part is inactive, so that item doesn't come on
    // screen until the row is used again below.
    Feed(R"({"rows": [{"items": [{}, {}]}]})");
    Feed(R"({"rows": []})");
    NodeAt("Part").SetActive(true);
    Feed(R"({"rows": [{"items": [{}, {}]}]})");
    // The title stands outside the list and depends on the data of the whole screen, which must
    // still reach it after the item has appeared within the reused row.
    Feed(R"({"title": "2"})");
    EXPECT_EQ(At<Text>("Title").GetText(), "2");
}

} // namespace
} // namespace Nuvo
