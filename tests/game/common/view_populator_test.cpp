/*
 * Presents small views, written as XML by the fixture, and checks when their populators are set
 * up, started and stopped. The journal types append a line to one shared list at each hook or
 * logged screen, and the tests compare that list after the views have settled. Other tests call a
 * view's callbacks by name, place a bubble, turn a button state into flags, or register API calls
 * to see whether a button is blocked.
 */
#include "app/metrics/shared_metrics_manager.h"
#include "engine/assets/assets.h"
#include "engine/canvas/rect_transform.h"
#include "engine/controls/scrollbar.h"
#include "engine/data/type_registry.h"
#include "game/common/ui/bubble_popover_widget_populator.h"
#include "game/common/ui/pellory_button_child_widget_populator.h"
#include "game/common/ui/subview_widget_populator.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/view_layer_pair_presenter.h"
#include "game/core/api/api_status_manager.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Global because the registry creates the populators from the view files, so a test can't hand
// them a log of its own. It outlives each test, hence the clear in the fixture's constructor.
std::vector<std::string> journal;

std::vector<std::string> TakeJournal() {
    return std::exchange(journal, {});
}

class JournalPopulator : public ViewWidgetPopulator {
    void RuntimeSetup(const ListRef& args) override { journal.push_back("setup " + Value(args).ToString()); }
    void StartRuntimePopulating() override { journal.push_back("start"); }
    void StopRuntimePopulating() override { journal.push_back("stop"); }
};

/// Closes its view as soon as it opens. Some populators do this if the subject of the view no longer exists.
class LatePopulator : public ViewWidgetPopulator {
    // Leaves a fill pending when StartRuntimePopulating closes the view. The view's widget also
    // reads is_mine, which isn't set, so filling it would ask for data that isn't there.
    void RuntimeSetup(const ListRef&) override {
        widgetData["is_open"] = true;
        SetDirty();
    }
    void StartRuntimePopulating() override { DismissView(); }
};

class JournalSubview : public SubviewWidgetPopulator {
    void StartRuntimePopulating() override { journal.push_back("part starts"); }
    void StopRuntimePopulating() override { journal.push_back("part stops"); }
};

class JournalMetrics : public CorlexTutorialMetricsDriver {
    void LogScreen(const std::string& name, const MetricParameters&) override { journal.push_back("screen " + name); }
};

class ViewPopulatorTest : public JourneyTest {
protected:
    ViewPopulatorTest() {
        TypeRegistry::Instance().Add<JournalPopulator>().Add<LatePopulator>().Add<JournalSubview>();
        SharedMetricsManager::RegisterDriver("journal", New<JournalMetrics>());
        journal.clear();
        WriteView("plain", "<ViewWidgetPopulator/>");
        WriteView("journal", "<JournalPopulator/>");
        WriteView("late", R"(<LatePopulator/><Node><ComplexEnableWidget keys="is_open, is_mine"/></Node>)");
        WriteView("host", "<Node><JournalSubview/></Node>");
        WriteView("tabs", "<TabMetricsViewPopulator/>");
        WriteView("bubble",
                  R"(<BubblePopoverWidgetPopulator/><Node><RectTransform size="200 20"/><Scrollbar/></Node>)");
        WriteView("state", R"(<ViewWidgetPopulator/><Node name="Part"><PelloryButtonChildWidgetPopulator/></Node>)");
        WriteView("link", R"(<ViewLayerPairPresenter><pair view="Plain" layer="modal"/></ViewLayerPairPresenter>)");
        WriteView("blocked", R"(<ViewWidgetPopulator/>
            <Node name="Send">
              <Component of="Image"/><Component of="Button"/><InputBlocker><handle urls="a/, b/c/"/></InputBlocker>
            </Node>)");
        WriteData("views/global.xml", R"(<Node layer="UI"><Canvas/>
            <InputBlockerGlobal inputMask="Framework/InputMask" blockLayer="layer:input_blocker">
              <handle urls="c/"/>
            </InputBlockerGlobal></Node>)");
    }

    ~ViewPopulatorTest() override {
        // Takes the place of the journal's driver under the same name, as the registration
        // outlives the test. So does the designer flag.
        SharedMetricsManager::RegisterDriver("journal", New<CorlexTutorialMetricsDriver>());
        AbstractWidgetPopulator::useDesignerData = false;
    }

    void WriteView(const std::string& name, const std::string& content) {
        WriteData("views/" + name + ".xml", R"(<Node layer="UI"><ViewController/>)" + content + "</Node>");
    }

    void Call(const Handle<ViewController>& view, std::string_view name, const ListRef& args = {}) {
        // Settling lets a view that the callback opened or closed finish before the next check.
        view->GetComponent<ViewWidgetPopulator>()->GetCallback(name)(args);
        player.Settle();
    }

    static Value DataOf(const SceneNode& node, std::string_view key) {
        return node.GetComponent<WidgetModel>()->Item(key);
    }
};

TEST_F(ViewPopulatorTest, FollowsItsViewThroughRefreshCoverAndDismissal) {
    const Handle<ViewController> view = Present({"Journal", "dialog"}, {1});
    EXPECT_THAT(TakeJournal(), ElementsAre("setup [1]", "start", "screen Journal"));
    EXPECT_EQ(DataOf(view->Node(), "has_navigation_history"), false);

    // The view is already on top of its layer, so it is refilled and not presented again. The new
    // arguments are set up before the stop, and no second screen entry appears.
    Call(view, "refresh_top_or_present_view", ViewLayerPairExtension::ToViewParams({"Journal", "dialog"}, {2, "x"}));
    EXPECT_THAT(TakeJournal(), ElementsAre(R"(setup [2,"x"])", "stop", "start"));

    const Handle<ViewController> cover = Present({"Plain", "dialog"});
    EXPECT_THAT(TakeJournal(), testing::UnorderedElementsAre("stop", "screen Plain"));
    EXPECT_EQ(DataOf(cover->Node(), "has_navigation_history"), true);
    Call(cover, "dismiss_view");
    Call(view, "dismiss_all_views_in_current_layer");
    // The start comes from the uncovering and the stop from the dismissal. Returning to the view
    // isn't logged as a screen.
    EXPECT_THAT(TakeJournal(), ElementsAre("start", "stop"));

    Present({"Host", "overlay"});
    player.PressBack();
    EXPECT_THAT(TakeJournal(), ElementsAre("part starts", "part stops"));
}

TEST_F(ViewPopulatorTest, AViewThatIsCoveredOrClosesBeforeItIsFilledAsksForNoData) {
    // Goes past the fixture's Present, so the cover arrives before this view has settled. Once
    // uncovered, the view starts and closes itself.
    ViewManager::Instance().PresentView({"Late", "dialog"});
    Present({"Plain", "dialog"});
    player.PressBack();
    EXPECT_FALSE(player.SeesView("Late"));
}

TEST_F(ViewPopulatorTest, PresentsFromArgumentListsAndLogsBadOnes) {
    const Handle<ViewController> view = Present({"Plain", "overlay"});
    const std::tuple<const char*, ListRef, const char*> cases[] = {
        {"present_view", {"Journal"}, "PresentViewArgumentsValid Not enough arguments"},
        {"present_view", {3, "dialog"}, "first parameter is not string"},
        {"present_child_view", {"Journal", 10}, "PresentChildView Not enough arguments"},
        {"dismiss_top_view_in_layer", {}, "DismissView Not enough arguments, expects [string layer name]"},
    };
    for (const auto& [name, args, complaint] : cases) {
        // Each bad list leaves exactly one error and opens nothing, which the empty journal
        // confirms after the loop.
        Call(view, name, args);
        EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr(complaint)));
    }
    EXPECT_THAT(journal, IsEmpty());

    // After the name come x and y, and the rest goes to the child: 10 and 20 become its position
    // and only "a" reaches the setup. A child view logs no screen.
    Call(view, "present_child_view", {"Journal", 10, 20, "a"});
    EXPECT_THAT(TakeJournal(), ElementsAre(R"(setup ["a"])", "start"));
    const SceneNode& child = view->GetComponentInChildren<JournalPopulator>()->Node();
    EXPECT_EQ(RectTransform::Of(child)->AnchoredPosition(), (Vector2{10, 20}));

    Present({"Link", "dialog"})->GetComponent<ViewLayerPairPresenter>()->PresentViewLayerPair();
    player.Settle();
    EXPECT_THAT(TakeJournal(), ElementsAre("screen Plain"));
}

TEST_F(ViewPopulatorTest, ATabbedViewReportsEachChangeOfTabInsteadOfItself) {
    const Handle<ViewController> view = Present({"Tabs", "dialog"});
    view->GetComponent<TabMetricsViewPopulator>()->UpdateTabData(
        {DictionaryRef{{"tab_title", "Food"}}, DictionaryRef()});
    // The second 0 is no change and stays silent. Tab 1 has no title and is reported by its
    // number. 5 lies beyond the two tabs, which gives an error but is reported too.
    for (int tab : {0, 0, 1, 5})
        Call(view, "on_tab_changed", {tab});
    EXPECT_THAT(journal, ElementsAre("screen Tabs/Food", "screen Tabs/Tab_1", "screen Tabs/Tab_5"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Invalid tab index: 5")));
}

TEST_F(ViewPopulatorTest, ABubblePointsAtItsTargetAsFarAsItsTrackGoes) {
    const Handle<ViewController> parent = Present({"Plain", "overlay"});
    // The bubble may stand only between -10 and 10, and its track is 200 wide. For a target at 60
    // it stands at 10, the target is 50 to the right of its middle, and (50 + 100) / 200 gives
    // 0.75. At -300 and 300 the target lies off the track, so the arrow stops at 0 and 1.
    for (const auto& [x, arrow] : {std::pair{-300.0f, 0.0f}, {60.0f, 0.75f}, {300.0f, 1.0f}}) {
        const Vector3 target = parent->Node().TransformPoint({x, 0, 0});
        const Vector2 place =
            BubblePopoverWidgetPopulator::GetPositionAsChildView(*parent, target, {-10, -10}, {10, 10});
        const ViewHash bubble = ViewManager::Instance().PresentChildView(
            "Bubble", *parent, place, BubblePopoverWidgetPopulator::BuildArgs(target));
        player.Settle();
        EXPECT_NEAR(parent->GetComponentInChildren<Scrollbar>()->GetValue(), arrow, 0.001) << x;
        // Has to go before the next round, whose search for the scrollbar could otherwise find
        // this one.
        ViewManager::Instance().DismissView(bubble);
        player.Settle();
    }
}

TEST_F(ViewPopulatorTest, AButtonStateBecomesFlags) {
    using Populator = PelloryButtonChildWidgetPopulator;
    const SceneNode& part = *Present({"State", "overlay"})->Node().Find("Part");
    const auto flagsFor = [&](const DictionaryRef& data) {
        part.GetComponent<Populator>()->OnBaseDictionaryChangeFromParent(data);
        return std::vector{DataOf(part, "enabled"), DataOf(part, "actionable"), DataOf(part, "highlighted")};
    };
    EXPECT_THAT(flagsFor(Populator::PopulateWidgetData(Populator::ButtonState::HIGHLIGHTED_UNACTIONABLE)),
                ElementsAre(true, false, true));
    EXPECT_THAT(flagsFor(Populator::PopulateWidgetData(Populator::ButtonState::DISABLED)),
                ElementsAre(false, false, false));
    EXPECT_THAT(flagsFor({{"button_state", 3}}), ElementsAre(true, true, false));
}

TEST_F(ViewPopulatorTest, BlockersLastAsLongAsTheirCallsAndKeepOneVisual) {
    Present({"Blocked", "overlay"});
    const SceneNode& send = player.Find("Send");
    APIStatusManager& status = APIStatusManager::Instance();
    status.RegisterOnGoingCall("a/", {});
    status.UnregisterOnGoingCall("a/", {});
    // The call ends and begins again before the views settle, so a visual about to go must not be
    // joined by a second one. Ending a/ later doesn't unblock the button, as b/c/ still runs.
    status.RegisterOnGoingCall("a/", {});
    status.RegisterOnGoingCall("b/c/", {});
    status.UnregisterOnGoingCall("a/", {});
    player.Settle();
    EXPECT_FALSE(player.CanTap("Send"));
    EXPECT_EQ(send.ChildCount(), 1);
    status.UnregisterOnGoingCall("b/c/", {});
    player.Settle();
    EXPECT_EQ(send.ChildCount(), 0);

    // A handled path covers the paths below it, so a/ blocks for a/buy/, but not for
    // a/get_prices/, whose last part begins with get_. The path b/buy/ isn't below b/c/.
    for (const auto& [path, blocks] : {std::pair("a/buy/", true), {"a/get_prices/", false}, {"b/buy/", false}}) {
        status.RegisterOnGoingCall(path, {});
        EXPECT_EQ(player.CanTap("Send"), !blocks) << path;
        status.UnregisterOnGoingCall(path, {});
        player.Settle();
    }

    Assets::Instantiate("Global");
    // The button's own blocker doesn't handle c/, so only the global one can block here.
    status.RegisterOnGoingCall("c/", {});
    EXPECT_FALSE(player.CanTap("Send"));
    status.UnregisterOnGoingCall("c/", {});
    player.Settle();
    EXPECT_TRUE(player.CanTap("Send"));
    EXPECT_FALSE(player.Sees("Input Blocker Visual"));
}

TEST_F(ViewPopulatorTest, APreviewRunsNoHooksAndCanFakeACall) {
    AbstractWidgetPopulator::useDesignerData = true;
    Present({"Journal", "dialog"});
    // The callback blocks the button although the test registers no call, and the block is over
    // five seconds later.
    Call(Present({"Blocked", "dialog"}), "fake_api_call");
    EXPECT_THAT(journal, IsEmpty());
    EXPECT_FALSE(player.CanTap("Send"));
    player.Advance(5);
    EXPECT_TRUE(player.CanTap("Send"));
}

} // namespace

} // namespace Pellory
