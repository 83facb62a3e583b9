/*
 * Shows shared widgets in small views written for these tests and checks what they display and
 * which actions their taps cause. Show presents a view and keeps its WidgetModel, and UpdateData
 * then feeds that model and waits until the screen has settled, so Show has to come first. Data
 * comes from the populators under test, while game state arrives through Receive and ReceiveTables
 * as it would from a server. Some tests do without these views and use the game's own dialogs and
 * samples, or call builders and settings directly.
 */
#include "engine/assets/assets.h"
#include "engine/controls/button.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/render/renderer.h"
#include "engine/text/text.h"
#include "game/boot/samples/samples.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/pellory_ui_booter.h"
#include "game/common/ui/timers/timer_widget_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/ui/widgets/callback_populator.h"
#include "game/common/ui/widgets/color_asset_container.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/groups/ui/timer_display_setting.h"
#include "game/realm/records/site.h"
#include "game/realm/ui/realm_link.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/records/story_quest.h"
#include "runtime/fields.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"
#include "tests/journeys/recording_browser.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class SharedWidgetsTest : public JourneyTest {
protected:
    // The files are written before the base fixture sets itself up, so they are in place for
    // whatever it loads.
    void SetUp() override {
        // Shows one timer in three ways: with a bar and button, inverted as a chip, and as a plain
        // text whose controller a test sets up itself. The column disappears when the data has no
        // timer.
        WriteData("views/timers.xml", R"(<Dialog title="Timers" compact="true"><Column if="timer?">
            <Timer key="timer"><TimerBar/><TimerButton/></Timer>
            <Row><Timer name="Inverted" key="timer" invert="true" style="Numeric"><TimerChip/></Timer></Row>
            <Text name="Plain" text="none"><TimerWidgetController durationText="@self"/></Text>
          </Column></Dialog>)");
        WriteData("views/avatars.xml", R"(<Popup title="Faces"><Row if="avatar?">
            <Avatar name="Player" key="avatar" call="present_view"/>
            <Avatar name="Half" key="avatar" populator="HalfBodyAvatarWidgetPopulator"/>
          </Row></Popup>)");
        WriteData("views/message.xml", R"(<Popup title="Message">
            <Card name="Bubble"><Apply template="Tappable"/>
              <Text name="Said" key="text" rich="true"><Apply template="Links"/></Text>
            </Card>
          </Popup>)");
        WriteData("views/long_list.xml", R"(<Dialog title="List"><Column fill="1">
            <ScrollToStartGridWidgetPopulator scroller="@grid" button="@top"/>
            <Grid id="grid" name="Rows" key="rows"><Cell height="100"><Text text="Row"/></Cell></Grid>
            <Button id="top" label="Top" call="on_scroll_to_start"/>
          </Column></Dialog>)");
        // The signpost view refers to this asset as ToHelp, the name of the file in another
        // spelling.
        WriteData("settings/to_help.xml", R"(<ViewLayerPairAsset view="Social/TimerHelpDialog" layer="modal"/>)");
        // The literal needs the delimiter xml, because the text contains a closing parenthesis
        // followed by a quote after OnPresentView, which would end a plain raw string.
        WriteData("views/signpost.xml", R"xml(<Popup title="Signpost"><Button label="Follow">
            <PresentViewWidget id="sign" destination="ToHelp" enableKey="is_open" args="params"/>
            <PelloryButton onClick="@sign.OnPresentView()"/>
          </Button></Popup>)xml");
        JourneyTest::SetUp();
    }

    void Show(const std::string& address, const DictionaryRef& data) {
        model = Present({address, "dialog"})->GetComponent<WidgetModel>();
        UpdateData(data);
    }

    // Works on the model that Show stored. The frames let the widgets rebuild from the new data
    // before the wait for animations begins.
    void UpdateData(const DictionaryRef& data) {
        model->UpdateData(data);
        RunFrames(3);
        player.Settle();
    }

    DictionaryRef DataOf(std::string_view name) { return player.Find(name).GetComponent<WidgetModel>()->Data(); }

    Handle<WidgetModel> model;
};

TEST_F(SharedWidgetsTest, ATimerCountsDownAndOffersTheOneButtonThatApplies) {
    // The research began 2700 seconds ago and ends in 900, so 2700 of 3600 seconds, or 0.75, have
    // passed. The inverted timer shows the rest, 0.25. The tolerance of 0.002 allows for about 7
    // seconds.
    Receive(
        Format(R"({{"researches": [{{"research_id": 101, "level": 3, "start_date": {0}, "completion_date": {1}}}]}})",
               Now() - 2700, Now() + 900));
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::RESEARCH, 101);
    std::vector<std::string> calls;
    const auto recordCall = [&](std::string name) -> ViewCallback {
        // The name is captured by value because it is a parameter that is gone once recordCall
        // returns. The tracker and the list of calls outlive the callbacks and can be captured by
        // reference.
        return [&, name](const ListRef& args) {
            EXPECT_EQ(args[0], Value(tracker));
            calls.push_back(name);
        };
    };
    // There is no callback for tokens at first, so the button falls back to the game's own picker,
    // which shows Crib Notes. Once a callback is set below, it replaces that picker.
    TimerWidgetPopulator::Callbacks callbacks{{"on_speedup", recordCall("points")},
                                              {"on_complete", recordCall("complete")}};
    Show("Timers", {{"timer", TimerWidgetPopulator::PopulateWidgetData(tracker, callbacks)}});
    player.Find("Plain").GetComponent<TimerWidgetController>()->SetUpTimer(tracker, 0);
    EXPECT_NEAR(DataOf("Inverted").At("timer_progress").As<float>(), 0.25f, 0.002f);
    player.SaveScreenshot("timer_cell");

    EXPECT_FALSE(player.Sees("Use Token"));
    player.Tap("Speed Up");
    // Owning a token isn't enough, it has to fit the kind of timer. Item 103 leaves the button
    // away, while item 104 brings it up for this research.
    Receive(R"({"user_items": {"103": {"counter_unit_id": 103, "count": 1}}})");
    player.Advance(2);
    EXPECT_FALSE(player.Sees("Use Token")) << "that one is for constructions";
    Receive(R"({"user_items": {"104": {"counter_unit_id": 104, "count": 1}}})");
    player.Advance(2);
    player.Tap("Use Token");
    player.WaitFor("Crib Notes");
    player.PressBack();

    callbacks.Set("on_use_token", recordCall("own picker"));
    UpdateData({{"timer", TimerWidgetPopulator::PopulateWidgetData(tracker, callbacks)}});
    player.Tap("Use Token");

    clock.AdvanceSeconds(900);
    player.WaitFor("Complete");
    EXPECT_EQ(player.Find("Plain").GetComponent<Text>()->GetText(), "0s");
    player.Tap("Complete");
    EXPECT_THAT(calls, ElementsAre("points", "own picker", "complete"));

    // A null tracker is allowed and yields data for which no timer is shown.
    UpdateData({{"timer", TimerWidgetPopulator::PopulateWidgetData(nullptr)}});
    EXPECT_FALSE(player.Sees("Complete"));
}

TEST_F(SharedWidgetsTest, TheHelpListPutsOwnRequestsFirstAndHelpsOneOrAll) {
    // The player is user 1. Request b already has that id among its helpers and is left out, while
    // request a shows 2 / 5 for its two helpers. The tag in the name of Willow must appear as
    // typed and not turn the text bold.
    Receive(R"({"timer_help_requests": {
        "a": {"user_id": 2, "username": "<b>Willow", "avatar_id": 612, "timer_type": 2, "slot": 1,
              "fire_result_id": 101, "fire_result_value": 3, "max_help_count": 5, "helper_user_ids": [7, 8]},
        "b": {"user_id": 3, "username": "Helped", "max_help_count": 5, "helper_user_ids": [1]},
        "own": {"user_id": 1, "username": "Tester", "avatar_id": 611, "timer_type": 1, "fire_result_id": 999,
                "fire_result_value": 1200, "max_help_count": 0}}})");
    Present({"Social/TimerHelpDialog", "dialog"});
    TakeCall("game/timer/get_timer_help_requests/").Answer();
    player.SaveScreenshot("timer_help");
    EXPECT_THAT(player.ShownTexts(),
                testing::IsSupersetOf({"Upgrading to level 1,200", "<b>Willow", "Researching level 3", "2 / 5"}));
    EXPECT_FALSE(player.Sees("Helped"));

    player.Tap("Help");
    // Helping one request names its recipient, timer type and slot. Helping all needs none of
    // these.
    ExpectCall("game/timer/send_timer_helps/", {{"recipient_id", 2}, {"timer_type", 2}, {"slot", 1}}).Answer();
    player.Tap("Help All");
    // A null in the answer removes the request with that key. With both gone, the list shows its
    // empty message and the button is disabled.
    ExpectCall("game/timer/send_timer_helps/").Answer(R"({"timer_help_requests": {"a": null, "own": null}})");
    player.WaitFor("Nobody in your Crew needs help right now.");
    EXPECT_FALSE(player.CanTap("Help All"));
}

TEST_F(SharedWidgetsTest, AnAvatarShowsItsItemsPicturesAndNothingForAnotherItem) {
    ReceiveTables(R"({"items": {"690": {"id": 690, "type": 2, "foreground_asset": "Avatars/Owl"}}})");
    Show("Avatars", {{"avatar", AvatarWidgetPopulator::PopulateWidgetData(690, "Willow")}});
    EXPECT_EQ(DataOf("Player").At("avatar_clicked_params"), Value(ListRef{690, "Willow"}));
    // The half-body populator adds _Half to the address from the item. The item has no background,
    // so that address stays null and isn't made up.
    EXPECT_EQ(DataOf("Half").At("foreground_image_address"), "Avatars/Owl_Half");
    EXPECT_TRUE(DataOf("Half").At("background_image_address").IsNull());

    // Item 101 isn't an avatar, so the widget is disabled and shows no picture.
    UpdateData({{"avatar", AvatarWidgetPopulator::PopulateWidgetData(101)}});
    EXPECT_EQ(DataOf("Player").At("is_enabled"), Value(false));

    UpdateData({{"avatar", AvatarWidgetPopulator::PopulateWidgetData(690)}});
    const Handle<WidgetModel> face = player.Find("Player").GetComponent<WidgetModel>();
    EXPECT_EQ(face->Item("is_enabled"), Value(true));
    // Data without an avatar id must also clear what the widget showed before. Otherwise the owl
    // would remain under another name.
    UpdateData({{"avatar", DictionaryRef{{"name", "Nobody"}}}});
    EXPECT_EQ(face->Item("is_enabled"), Value(false));
    EXPECT_TRUE(face->Item("foreground_image_address").IsNull());
}

TEST_F(SharedWidgetsTest, PlacesInAMessageBecomeLinksAndOnlyWebAddressesOpen) {
    const auto parser = Assets::Get<RealmLinkMessageParser>("RealmLinkMessageParser");
    const auto site = New<Site>();
    std::tie(site->x, site->y, site->z) = std::tuple(10, 20, 1'000'004);
    const auto showMessage = [&](const std::string& message) {
        UpdateData({{"text", parser->ParseMessage(message)}});
        player.SaveScreenshot("realm_links");
        RunFrames(2);
        std::vector<RealmLinkTarget> targets;
        for (const Handle<RealmLink>& link : model->Node().GetComponentsInChildren<RealmLink>()) {
            // Links from earlier messages stay below the node as pooled objects. Without this
            // check they would be returned as targets of the current message.
            if (!link->IsPooled())
                targets.push_back(link->Target());
        }
        return targets;
    };
    // In turn, the ids have too few numbers, a letter for a number, no prefix, too many numbers,
    // and a number too large for a 32-bit integer. All must be refused without an exception.
    for (const char* id : {"rl:10,20", "rl:a,20,1", "10,20,1", "rl:1,2,3,4", "rl:1,2,99999999999"})
        EXPECT_FALSE(RealmLinkMessageParser::TryParseRealmLink(id)) << id;

    Show("Message", {{"text", ""}});
    const RecordingBrowser browser;
    // The second address begins with http but has another scheme, so comparing just those letters
    // would let it through. It and the file address are logged and not opened.
    for (const char* address : {"https://example.com/a", "httpx:run", "file:///etc/passwd"}) {
        showMessage(Format("<link=\"{0}\">A link that is as wide as the whole label</link>", address));
        player.Tap("Said");
    }
    EXPECT_THAT(browser.opened, ElementsAre("https://example.com/a"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Invalid link detected httpx:run"), HasSubstr("file:")));

    int taps = 0;
    // Counts the taps that reach the card behind the label. Text without a link must let the tap
    // through, and so must the label with the long link that follows, which gives 2.
    player.Find("Bubble").GetComponent<Button>()->onClick.Add([&] { ++taps; });
    showMessage("Words that lead nowhere");
    player.Tap("Said");
    showMessage(
        "<link=\"rl:1,2,-1\">A place with a name that is far too long to stand on a single line of a popup</link>");
    player.Tap("Said");
    EXPECT_EQ(taps, 2);

    // An encoded site carries its z along, while coordinates that a player types as x:5, y:6 have
    // none and get -1. A RealmCoordinate gets -1 as well.
    EXPECT_THAT(showMessage("Meet at " + parser->EncodeRealmObjectLink(*site) + " or x:5, y:6"),
                ElementsAre(RealmLinkTarget{{10, 20}, site->z}, RealmLinkTarget{{5, 6}, -1}));
    EXPECT_THAT(showMessage("Only " + parser->EncodeRealmObjectLink(RealmCoordinate{7, 8})),
                ElementsAre(RealmLinkTarget{{7, 8}, -1}));
    // Following a link to a place closes the message, so that the popup doesn't cover the
    // destination.
    player.input.Tap(model->GetComponentInChildren<RealmLink>()->Node());
    player.Settle();
    EXPECT_FALSE(player.SeesView("Message"));
}

TEST_F(SharedWidgetsTest, ALongListLeadsBackToItsStartOnlyFromFarAway) {
    Show("LongList", {{"rows", std::vector<DictionaryRef>(50)}});
    const Handle<RecyclingScroller> scroller = model->GetComponentInChildren<RecyclingScroller>();
    // The limit itself is excluded: the button is hidden at 300 and appears at 301. The 50 rows of
    // height 100 make the list long enough to scroll that far.
    for (const float position : {300.0f, 301.0f}) {
        scroller->SetScrollPosition(position);
        RunFrames(2);
        EXPECT_EQ(player.Sees("Top"), position > 300);
    }
    player.Tap("Top");
    player.Advance(0.5);
    EXPECT_LT(scroller->ScrollPosition(), 20);
}

TEST_F(SharedWidgetsTest, AWidgetPresentsItsViewOnlyWhileItsFlagAllows) {
    Show("Signpost", {});
    // The forbidden case goes first because nothing closes the dialog after the second one. The
    // null params show that the arguments are optional.
    for (const bool isOpen : {false, true}) {
        UpdateData({{"is_open", isOpen}, {"params", nullptr}});
        player.Tap("Follow");
        EXPECT_EQ(player.SeesView("Social/TimerHelpDialog"), isOpen);
    }
}

TEST_F(SharedWidgetsTest, TheCallbackOverlayRunsItsActionOnceAndGoesEvenIfThatFails) {
    int runs = 0;
    // The same params are presented twice, and the action throws on its second run. The overlay
    // must go away each time, since one that stayed would block all input, and the error is logged
    // instead of reaching the caller.
    const ListRef params = CallbackPopulator::GetViewParams([&] {
        if (++runs == 2)
            throw Error("no such room");
    });
    for (const int expected : {1, 2}) {
        ViewPresentorUtility::PresentView(params);
        player.Settle();
        EXPECT_EQ(runs, expected);
        EXPECT_FALSE(ViewManager::Instance().HasBlockingViews());
    }
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("no such room")));
}

TEST_F(SharedWidgetsTest, TheSamplesWork) {
    // The list of views is filled only after the component has been added, so the booter has to
    // read it later than at its creation.
    SceneNode::Create("Booter")->AddComponent<PelloryUIBooter>()->viewsToBoot = {{"Samples/NestedWidgets", "modal"}};
    player.WaitForView("Samples/NestedWidgets");
    player.Tap("Call");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Wow(1,two) called")));

    Present({"Samples/Bench", "modal"});
    for (const char* button : {"Block This Popup", "Block Everything"}) {
        player.Tap(button);
        EXPECT_FALSE(player.CanTap("Open A Chest")) << button;
        // Each block is temporary and must have lifted by itself after 5.5 seconds, which leaves
        // the button free for the next round.
        player.Advance(5.5);
        EXPECT_TRUE(player.CanTap("Open A Chest")) << button;
    }

    SceneNode::Create("Loader")->AddComponent<LoadAddressableController>();
    RunFrames(5);
    EXPECT_TRUE(SceneManager::FindComponent<FollowTester>());
    EXPECT_EQ(Renderer::AllEnabled().size(), 2u);
}

TEST_F(SharedWidgetsTest, BuildersAndSettingsFallBackWhereNothingIsGiven) {
    TabWidgetDataHelper tab("Members", {.listKey = "cells", .countKey = "count"});
    // The data is fetched before anything is added. The checks below see the additions because the
    // reference points to the helper's own dictionary and not to a copy.
    const DictionaryRef data = tab.GetWidgetData();
    tab.AddContentListItem("Willow");
    tab.SetTabBadgeCount(4);
    EXPECT_EQ(data.At("contents"), Value(DictionaryRef{{"cells", ListRef{"Willow"}}, {"count", 1}}));
    EXPECT_EQ(data.At("tab_badge_count"), Value(4));
    // The helper keeps the count up to date itself, so setting a value under that key by hand is
    // refused.
    EXPECT_THROW(tab.AddTabContentsData("count", 2), ArgumentError);

    const auto palette = Assets::Get<ColorAssetContainer>("Palette");
    // A mapping without a color gives a transparent one, and a rarity without an entry gives the
    // basic color of the chosen palette.
    EXPECT_EQ(palette->GetColor(ColorAssetMapping{4}), Color::Clear());
    EXPECT_EQ(palette->GetColor(ColorAssetMapping{35}), palette->textClanLightBG);
    EXPECT_EQ(palette->GetRarityColor(6, /*light=*/true), palette->rarityLight.basic);

    // The lookup goes from the scope to the default of the timer type and then to the general
    // default. A call without a scope looks for the entry -1, scope 3 has no entry and gets the
    // research title, and ENERGY has nothing of its own and gets the general one.
    const auto texts = FromJson<Ref<TimerDisplaySetting>>(R"({"default": {"title": "any"}, "timerTypes": {"RESEARCH":
        {"default": {"title": "research"}, "scopeTypes": {"-1": {"title": "unscoped"}}}}})");
    EXPECT_EQ(texts->GetDisplaySetting(TimerType::RESEARCH).titleFormat.ToString(), "unscoped");
    EXPECT_EQ(texts->GetDisplaySetting(TimerType::RESEARCH, 3).titleFormat.ToString(), "research");
    EXPECT_EQ(texts->GetDisplaySetting(TimerType::ENERGY).titleFormat.ToString(), "any");
}

TEST_F(SharedWidgetsTest, ATimerIsThereWhileThereIsSomethingToCountDownTo) {
    const auto timers = &TimerTrackingController::Instance();
    // A tracker can be had before the research exists. The widget keeps following it, so the timer
    // appears and vanishes below as the data arrives, without another UpdateData.
    Show("Timers", {{"timer", TimerWidgetPopulator::PopulateWidgetData(timers->GetTracker(TimerType::RESEARCH, 101))}});
    EXPECT_FALSE(player.Sees("Inverted")) << "before there is a date";
    Receive(Answers::Research(101, 600, 10));
    player.Settle();
    EXPECT_TRUE(player.Sees("Inverted"));
    Receive(R"({"researches": []})");
    player.Settle();
    EXPECT_FALSE(player.Sees("Inverted"));

    // Quest 901 has no dates and therefore no timer. Quest 902 repeats every 60 + 40 = 100 seconds
    // and began 95 seconds ago, so it is in its cooldown with 5 seconds left.
    ReceiveTables(Format(R"({{"story_quests": {{
        "901": {{"quest_id": 901, "active": true}},
        "902": {{"quest_id": 902, "active": true, "cycle_mode": "FIXED", "available_start_date": {0},
                 "available_duration": 60, "cooldown_duration": 40}}}}}})",
                         Now() - 95));
    for (const int questId : {901, 902}) {
        const Ref<StoryQuest> quest = TechTreeStore::Tables().storyQuests[questId];
        UpdateData({{"timer", TimerWidgetPopulator::PopulateWidgetData(StoryQuestExtension::GetTimerTracker(*quest))}});
        EXPECT_EQ(player.Sees("Inverted"), questId == 902) << "which alone has an end";
    }
    // After 15 more seconds the next cycle is 10 seconds old. With 50 of its 60 seconds left, the
    // inverted progress is about 0.83, whereas a timer stuck on the old cooldown would be near 0.
    player.Advance(15);
    EXPECT_GT(DataOf("Inverted").At("timer_progress").As<float>(), 0.5f) << "the next cycle has begun";
}

} // namespace
} // namespace Pellory
