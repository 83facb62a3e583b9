/*
 * Journey tests for the bars and menus around the game view: the bottom and top HUD, the main
 * menu, the timer menu and the links to the forum and the web. A test opens a view by address and
 * layer, feeds it server answers, configuration or store changes, and then checks the items of its
 * WidgetModel or what the simulated player sees and taps. The model is shared through the fixture,
 * so Open must come before Shown. Calls to the server are collected, and a test takes them by path
 * to answer or refuse them. Game time passes only as far as a test advances it.
 */
#include "app/stores/base_auth_store.h"
#include "engine/assets/assets.h"
#include "engine/frame/main_thread.h"
#include "game/account/model/forum_utility.h"
#include "game/chat/model/mail_store.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/badges/badge_controller.h"
#include "game/core/records/pellory_config.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/observer_store.h"
#include "game/equipment/model/equipment_preview_datum.h"
#include "game/realm/model/multi_site.h"
#include "net/remote_client_configuration.h"
#include "runtime/format.h"
#include "tests/game/harness/answers.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "tests/journeys/recording_browser.h"
#include "tests/support/temp_folder.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/navigation/navigation_link.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

#include <fstream>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The path of the call with which the top HUD asks for the player's rank. The test answers these
// calls one by one and finally checks that none is left.
constexpr const char* rankCall = "game/leaderboard/get_user_status_leaderboard/";
const RealmKey myCity(100, 1);

class HudTest : public WithInterface<RealmTest> {
protected:
    // Keeps the model of the presented view for Shown. Another call replaces it, so Shown reads
    // from the view that was opened last.
    void Open(const std::string& address, const std::string& layer) {
        model = Present({address, layer})->GetComponent<WidgetModel>();
    }

    // Frames run before the item is read, because changes in stores and received answers reach the
    // model only with the frames that follow them.
    Value Shown(std::string_view key) {
        RunFrames();
        return model->Item(key);
    }

    // Every grant is written under the same source, so a later value for an attribute replaces the
    // earlier one. A cap of 100 followed by one of 202 counts as 202, not as 302.
    static void Grant(const AttributeValues& values) {
        AttributeStore::Instance().WriteAttributesToStore(values, {AttributeSourceType::SOURCE_TYPE_SIMPLE, 7777});
    }

    Handle<WidgetModel> model;
};

TEST_F(HudTest, TheToolbarCountsMarchesAndFlagsOnlyTheVeryFirstAttack) {
    Open("Hud/BottomHud", "bottom_hud");
    // The id becomes the second half of the march's key, so that a test can delete this very march
    // later with Deletion({220, id}).
    const auto attackArrivingIn = [](int seconds, int id) {
        return MarchTo(myCity, strangerId, {220, id}, ",,,,,,,,2", {{"arrival_time", Now() + seconds}});
    };
    const auto marchCountAndWarning = [&] {
        return std::pair(Shown("march_count").As<int>(), Shown("is_first_time_warning_attack").As<bool>());
    };
    EXPECT_FALSE(player.Sees("Warning"));

    // The city is sent along with the attack, but is not a march: the count is 1, not 2.
    Send({Owned(playerId, myCity), attackArrivingIn(500, 1)});
    EXPECT_EQ(marchCountAndWarning(), std::pair(1, true));
    // The player's own march counts too: three attacks and one march of their own make 4. Attack 2
    // arrives before attack 1, yet the flag stays up, because the first attack is still there.
    Send({attackArrivingIn(100, 2), attackArrivingIn(200, 3), Owned(playerId, {220, 4})});
    EXPECT_EQ(marchCountAndWarning(), std::pair(4, true));
    EXPECT_EQ(Shown("march_list").As<ListRef>().Count(), 3);
    // The flag belongs to attack 1 alone. When it is gone, the count falls from 4 to 3 and the
    // flag falls with it, although attacks 2 and 3 are still on their way.
    Send({Deletion({220, 1})});
    EXPECT_EQ(marchCountAndWarning(), std::pair(3, false));
    Send({Deletion({220, 2})});
    player.Settle();
    EXPECT_TRUE(player.Sees("March 1"));
    EXPECT_FALSE(player.Sees("March 2"));
    // Attack 3 is still coming, so the warning can be tapped although the flag for the first
    // attack is down.
    player.Tap("Warning");
    EXPECT_TRUE(player.SeesView("Realm/AttackWarningPopup"));
}

TEST_F(HudTest, TheToolbarTellsOfALostConnectionOnlyBeyondTheTolerance) {
    ReceiveConfig(R"({"ws_disconnect_tolerance": 1})");
    Open("Hud/BottomHud", "bottom_hud");
    ConnectivityStore& connectivity = ConnectivityStore::Instance();
    // The tolerance is a number of reports, not a time. With a tolerance of 1, the first report of
    // a lost subscription shows nothing, and the second one goes beyond it.
    connectivity.UpdateSubscriptionConnectivity(false);
    EXPECT_EQ(Shown("internet_state"), "");
    connectivity.UpdateSubscriptionConnectivity(false);
    EXPECT_EQ(Shown("internet_state"), "Skiffline's ded, we pollin now...");
    // Now both connections are lost. The text about the internet takes precedence over the one
    // about the subscription.
    connectivity.UpdateInternetConnectivity(false);
    EXPECT_EQ(Shown("internet_state"), "Internet's Dead Yo!");
    // A working subscription clears the text by itself, with no report that the internet is back.
    connectivity.UpdateSubscriptionConnectivity(true);
    EXPECT_EQ(Shown("internet_state"), "");
}

TEST_F(HudTest, TheMenusButtonCountsAndLeadsToWhatItsEntriesDo) {
    Open("Hud/BottomHud", "bottom_hud");
    const auto link = JourneyDriver::Find("Menu").GetComponentInParent<NavigationLink>();
    const auto badge = link->GetComponentInChildren<BadgeController>();
    // Other entries of the menu may have something to count as well, so the test measures only the
    // difference that the mails make.
    const int countOfOtherEntries = badge->Count();
    MailStore::Instance().unreadCount.SetVal(3);
    EXPECT_EQ(badge->Count(), countOfOtherEntries + 3);
    // The target lies inside the menu, so the menu's button has to light up as the first step on
    // the way there.
    NavigationController::Instance().SetNavigationTarget(New<NavigationHint>(DictionaryRef{{"name", "reports"}}));
    EXPECT_TRUE(link->highlighted);
    // The click must not use up the target, or nothing would lead the player on to the entry once
    // the menu is open.
    link->OnLinkClicked();
    EXPECT_TRUE(NavigationController::Instance().NavigationTarget()) << "the way goes on in the menu";
}

TEST_F(HudTest, TheCityButtonLeadsOutOfABuildingToItsTileOnceTheRealmHasUnfolded) {
    const auto realm = New<RecordingRealmScene>();
    // The player is inside a building that stands on tile (3, 4). This is the tile that the button
    // has to lead to.
    realm->interior = New<MultiSite>(RealmCoordinate{3, 4});
    Receive(Answers::Land(1, 2));
    Open("Hud/BottomHud", "bottom_hud");
    // Requirement 913 is not met yet, so the tap moves nothing in the realm. It opens a view
    // instead, which must be closed before the button can be used again.
    player.Tap("City");
    EXPECT_THAT(realm->steps, IsEmpty()) << "but how it is unlocked";
    player.PressBack();

    Receive(Answers::Requirement(913));
    player.Settle();
    EXPECT_EQ(Shown("can_view_realm"), true);
    // The matcher wants exactly one step, so this also shows that the earlier tap was not merely
    // delayed.
    player.Tap("City");
    EXPECT_THAT(realm->steps, ElementsAre(RealmCoordinate(3, 4).ToString()));
}

TEST_F(HudTest, WhatCanBeCollectedKeepsItsPlaceWhateverComesAndGoes) {
    ReceiveConfig(R"({"unfolding_overrides": {"COMPETITION_CLIENT": 1}})");
    // With 0 seconds the reward can be collected now, and with 600 it is not due yet and its
    // button goes away. The doubled braces are literal braces for Format.
    const auto offerReward = [](int seconds) {
        return Format(R"({{"check_in_reward_status": {{"track_id": 1, "next_check_in_day": 1, "max_check_in_day": 7,
                                                       "next_check_in_time": {0}}}}})",
                      Now() + seconds);
    };
    // Takes the uncollected levels as a JSON list: "[1]" leaves one level to collect, and "[]"
    // takes the button away.
    const auto offerStars = [](const char* levels) {
        return Format(R"({{"competition_instances": {{"12": {{"instance_id": 12, "competition_id": 1}}}},
            "competition_progresses": {{"12": {{"competition_instance_id": 12, "participant_id": 1,
                                                "uncollected_levels": {0}}}}}}})",
                      levels);
    };
    // Gives the horizontal position of a button, or 0 if the button is not shown. Below, an
    // expected 0 therefore means that the button is absent.
    const auto placeOf = [&](const char* button) {
        player.Settle();
        return player.Sees(button) ? InputDriver::PointOf(JourneyDriver::Find(button)).x : 0;
    };
    Open("Hud/BottomHud", "bottom_hud");
    Receive(offerReward(0));
    const float first = placeOf("Daily Reward");
    Receive(offerStars("[1]"));
    const float second = placeOf("Collect Stars");
    EXPECT_NE(first, second);
    EXPECT_EQ(placeOf("Daily Reward"), first);
    // The reward goes while the stars stay. The stars must not slide into the gap, and the reward
    // must later return to its old place.
    Receive(offerReward(600));
    EXPECT_EQ(placeOf("Daily Reward"), 0);
    EXPECT_EQ(placeOf("Collect Stars"), second);
    Receive(offerReward(0));
    EXPECT_EQ(placeOf("Daily Reward"), first);

    // Now both buttons are gone before the stars return alone. Their place has to outlast a moment
    // in which nothing at all can be collected.
    Receive(offerStars("[]"));
    Receive(offerReward(600));
    EXPECT_EQ(placeOf("Collect Stars"), 0);
    Receive(offerStars("[1]"));
    EXPECT_EQ(placeOf("Collect Stars"), second) << "also alone it is where it was before";
}

TEST_F(HudTest, TheTopHudSetsResourcesAgainstTheirProtectionAndAddsStatus) {
    Open("Hud/TopHud", "top_hud");
    // Sums up a resource in one text: the amount, whether it is over the protected cap, and its
    // share of the cap. With a cap of 100, an amount of 50 gives "50 safe 0.5".
    const auto receiveResource = [&](int type, int amount) {
        Receive(Format(R"({{"resources": {{"{0}": {{"resource_type": {0}, "amount": {1}}}}}}})", type, amount));
        const Value resource = Shown(Format("res{0}", type));
        return Format("{0} {1} {2}", resource.Get("amount"), resource.Get("is_overcap").As<bool>() ? "over" : "safe",
                      resource.Get("resource_cap_progress"));
    };
    EXPECT_EQ(Shown("res1").Get("amount"), "0");
    // Without a cap there is nothing to divide by. The progress is then 1, and any amount above
    // zero like this one counts as over.
    EXPECT_EQ(receiveResource(1, 5), "5 over 1") << "nothing is protected yet";
    Grant({{"encounter_loot_protected_cap", 100}});
    EXPECT_EQ(receiveResource(1, 50), "50 safe 0.5");
    // The cap itself is still protected: 100 of 100 is safe, and only 101 is over.
    EXPECT_EQ(receiveResource(1, 100), "100 safe 1");
    EXPECT_EQ(receiveResource(1, 101), "101 over 1.01");
    // The amount is still 101, and no new answer about the resource arrives. The grant alone must
    // bring the progress to 101 / 202 = 0.5.
    Grant({{"encounter_loot_protected_cap", 202}});
    EXPECT_EQ(Shown("res1").Get("resource_cap_progress"), 0.5f) << "as soon as more is protected";

    // Needs a pending call for the rank, so each use also shows that the HUD has asked again since
    // the last answer.
    const auto answerRank = [&](const char* rank) {
        TakeCall(rankCall).Answer(Format(R"({{"user_status_leaderboard_user_info": {{"rank": {0}}}}})", rank));
        return Shown("rank_text");
    };
    EXPECT_EQ(answerRank("12"), "12");
    // Resource 4 is not measured against the cap: 500 is far more than 202, but stays safe with a
    // progress of 0. Its arrival makes the HUD ask for the rank again.
    EXPECT_EQ(receiveResource(4, 500), "500 safe 0");
    EXPECT_EQ(answerRank("2"), "2") << "what fights and parties bring is ranked too";
    // The status attribute is added to the amount of resource 4, so 500 + 30 gives 530. This
    // change leads to a new call for the rank too.
    Grant({{"status", 30}});
    EXPECT_EQ(Shown("res4").Get("amount"), "530");
    // A player without a rank gets a null. The text then falls back to 0, and the rank is hidden.
    EXPECT_EQ(answerRank("null"), 0);
    EXPECT_EQ(Shown("show_leaderboard_rank"), false);
    // The same attribute and the same amount arrive once more. The sum remains 530, so there is no
    // reason to ask for the rank again.
    Grant({{"status", 30}});
    receiveResource(4, 500);
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(rankCall)));
}

TEST_F(HudTest, TheTopHudSaysWhatAPreviewedPieceWouldChange) {
    Open("Hud/TopHud", "top_hud");
    // All pieces share one kind of equipment and differ only in their instance and level, so that
    // a change in status can come only from these two.
    const auto piece = [](int instanceId, int level) {
        return FromJson<Ref<UserEquipmentInstance>>(Format(
            R"({{"instance_id": {0}, "equipment_id": 1001, "a_progression": {1}, "b_progression": 1, "c_progression": 1,
                 "active": true}})",
            instanceId, level));
    };
    // Publishes the piece in the slot and the previewed one as a pair under the key that the HUD
    // observes. Either one may be null, for an empty slot or for taking a piece away.
    const auto changeIfReplaced = [&](const Ref<UserEquipmentInstance>& pieceInSlot,
                                      const Ref<UserEquipmentInstance>& previewedPiece) {
        ObserverStore::Instance().SetObservableData(
            "furniture_preview",
            Value::Box(EquipmentPreviewPair{pieceInSlot, New<EquipmentPreviewDatum>("slot", previewedPiece)}));
        return Shown("change_in_status").As<std::string>();
    };
    EXPECT_EQ(changeIfReplaced(nullptr, piece(2, 2)), "<color=green>+10</color>");
    // Two different instances of the same level are worth the same, which the HUD says in words.
    EXPECT_EQ(changeIfReplaced(piece(2, 2), piece(3, 2)), "<color=grey> (NO CHANGE)</color>");
    EXPECT_EQ(changeIfReplaced(piece(2, 2), nullptr), "<color=red>-10</color>");
    // Here both sides are the same instance, number 2, although each is built separately. Nothing
    // is being replaced, so there is no text at all, not even "NO CHANGE".
    EXPECT_EQ(changeIfReplaced(piece(2, 2), piece(2, 2)), "");
}

TEST_F(HudTest, TheResourceHudFollowsAmountsBeyond32Bits) {
    Open("Inventory/InventoryDialog", "dialog");
    // The amount is 2 to the power of 33. Cut down to 32 bits, it would become 0.
    Receive(R"({"resources": {"1": {"resource_type": 1, "amount": 8589934592}}})");
    RunFrames();
    // The pattern accepts 8.5 and 8.6 with a point or a comma, so neither rounding nor the number
    // format of the language matters.
    EXPECT_THAT(player.ShownTexts(), testing::Contains(testing::ContainsRegex("8[.,][56]")));
}

TEST_F(HudTest, TheForumGetsTheTokenOnlyOverHttps) {
    RecordingBrowser browser;
    // The plus sign shows whether the token is escaped, since an unescaped plus in a query is
    // commonly read as a space.
    BaseAuthStore::Instance().accessToken = "a+b";
    // Three ways to have no usable forum: it is switched off, it has no address, or its address is
    // plain http. Each ends in the same message, and nothing reaches the browser.
    for (const auto& [isEnabled, endpoint] :
         {std::pair{false, "https://forum.test/in"}, {true, ""}, {true, "http://forum.test/in"}}) {
        ReceiveConfig(isEnabled ? R"({"forum_enabled": true})" : "{}");
        PelloryConfig::Instance().ServerConfiguration()->forumEndpoint = endpoint;
        ForumUtility::OpenForum();
        player.WaitFor("Forum unavailable");
        player.Tap("Okay");
    }
    // The last pass of the loop left the forum enabled, so a proper address is all that is still
    // needed.
    PelloryConfig::Instance().ServerConfiguration()->forumEndpoint = "https://forum.test/in";
    Open("Hud/MainMenu", "overlay");
    player.Tap("Forum");
    // While this clock is in scope, local time is eight hours behind UTC, which makes an offset of
    // -8 * 3600 = -28800 seconds.
    const ManualClock westernClock(clock.UtcNow(), TimeSpan::FromHours(-8));
    ForumUtility::OpenForum();
    // The value is "Bearer id=a+b" with its space, equals sign and plus sign escaped as %20, %3D
    // and %2B.
    const std::string signedIn = "https://forum.test/in?plover_authorization=Bearer%20id%3Da%2Bb&seconds_from_gmt=";
    // Exactly two addresses were opened, one from the menu and one from the direct call. The three
    // refused attempts above left no trace here.
    EXPECT_THAT(browser.opened, ElementsAre(signedIn + "0", signedIn + "-28800"));
}

TEST_F(HudTest, WithoutAPageOrABrowserThePlayerIsToldAndTheAddressIsNotPrinted) {
    const TempFolder programs;
    const std::string path = getenv("PATH");
    // The search path leads to an empty folder, so that no program for opening links can be found.
    // The old path is kept and must be set again, because the environment outlives the test.
    setenv("PATH", programs.Path().c_str(), 1);
    Open("Hud/MainMenu", "overlay");
    EXPECT_FALSE(player.Sees("Community"));
    UrlOpener::Open("https://example.org/community");
    player.WaitFor("This link doesn't work, because the game doesn't have this page.");
    player.Tap("Okay");
    UrlOpener::Open("https://forum.test/in");
    player.WaitFor("The game couldn't open a web browser, so it can't show this page.");
    player.Tap("Okay");

    std::ofstream(programs.Path() / "xdg-open") << "#!/bin/sh\necho cannot open $1 >&2\nexit 3\n";
    permissions(programs.Path() / "xdg-open", std::filesystem::perms::owner_all);
    testing::internal::CaptureStderr();
    UrlOpener::Open("https://forum.test/in?secret");
    // The outcome of the program comes back as work for the main thread. The capture must go on
    // until then, or output of the script could come too late to be noticed.
    MainThread::WaitForWork(TimeSpan::FromSeconds(60));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    setenv("PATH", path.c_str(), 1);
    player.WaitFor("The game couldn't open a web browser, so it can't show this page.");
}

TEST_F(HudTest, TheMenuFollowsTheGroupAndTheShieldPrevention) {
    Receive(Answers::Land(1, 2));
    Receive(Answers::Requirement(913));
    Open("Hud/MainMenu", "overlay");
    // Requirement 913 is not enough for the crew. The tap opens some other view, which is closed
    // before 914 arrives.
    player.Tap("Crew");
    EXPECT_FALSE(player.SeesView("Social/GroupInfoDialog")) << "but how it is unlocked";
    player.PressBack();
    Receive(Answers::Requirement(914));
    player.Tap("Crew");
    EXPECT_TRUE(player.SeesView("Social/GroupInfoDialog"));
    player.PressBack();
    // A null group means that the player has left their crew, so the same button now offers the
    // list of crews to join.
    Receive(R"({"group_info": null})");
    player.Tap("Crew");
    EXPECT_TRUE(player.SeesView("Social/GroupListDialog"));
    player.PressBack();

    // The status ends 8 seconds from now. Advancing by 10 passes that end, and the entry must go
    // without another answer from the server.
    Receive(Format(R"({{"user_city": {{"site_object_id": 1, "user_city_statuses": {{"1000": {{"0": {0}}}}}}}}})",
                   Now() + 8));
    player.Settle();
    EXPECT_TRUE(player.Sees("Shield Prevention"));
    player.Advance(10);
    EXPECT_FALSE(player.Sees("Shield Prevention"));
}

TEST_F(HudTest, TheAccountOpensOnlyWhileTheMenuDoes) {
    Open("Hud/MainMenu", "overlay");
    player.Tap("Account");
    const SentCall links = TakeCall("game/link/get_link_display_info/");
    // The menu closes while the call is still under way. The late answer must not open the
    // settings over whatever the player is doing by then.
    CloseAllViews();
    links.Answer(R"({"user_link_info": {"20": "fox@example.org"}})");
    player.Settle();
    EXPECT_FALSE(player.SeesView("Hud/SettingsDialog"));
}

// Adds to HudTest what the timer menu needs: its rows as plain texts that can be compared at once,
// and answers that start constructions or use up the errands.
class TimerMenuTest : public HudTest {
protected:
    /// Returns a text for each cell of the timer menu: "<title>: <description>", followed by marks such as " on sale".
    std::vector<std::string> Rows() {
        std::vector<std::string> rows;
        for (const Value& row : Shown("timer_cell_list").As<ListRef>()) {
            std::string text = Format("{0}: {1}", row.Get("title_text"), row.Get("description_text"));
            // The marks are added in this fixed order, so a row has just one possible text. A
            // rented slot in the last cell, for example, ends in " rented.".
            for (const auto& [key, mark] : {std::pair{"is_timer_available", " timed"},
                                            {"slot_has_timer", " rented"},
                                            {"is_slot_purchasable", " on sale"},
                                            {"is_slot_refreshable", " refreshable"},
                                            {"is_last_cell", "."}})
                text += row.Get(key).As<bool>() ? mark : "";
            rows.push_back(text);
        }
        return rows;
    }

    // The construction starts now and ends after the given seconds. The land's id is also used as
    // the id of its unit, and the level is 3 throughout, hence the "Lv. 3" in the expected rows.
    void ReceiveConstruction(int landId, int seconds) {
        Receive(Format(R"({{"constructions": {{"{0}": {{"land_id": {0}, "level_regen_unit_id": {0}, "level": 3,
                           "start_date": {1}, "completion_date": {2}}}}}}})",
                       landId, Now(), Now() + seconds));
    }

    // Leaves no errands to pick, so that their rows do not get into the lists of other tests. The
    // number of refreshes is also added to the update time, which makes FinishErrands(1) newer
    // than FinishErrands(0) even within the same second.
    void FinishErrands(int refreshes) {
        Receive(Format(R"({{"duration_quests": {{"last_updated": {0}, "city_quests": [], "clan_quests": [],
            "city_quest_total_ad_refreshes": {1}, "city_quest_update": {{"unlocked": true, "next_refresh": {2}}},
            "clan_quest_update": {{"unlocked": true, "next_refresh": {2}}}}}}})",
                       Now() + refreshes, refreshes, Now() + 9000));
    }
};

TEST_F(TimerMenuTest, SlotsAreIdleOnSaleRentedOrRunning) {
    FinishErrands(0);
    Receive(Answers::Land(1, 1));
    Receive(Answers::Land(2, 2));
    Open("Hud/TimerMenu", "overlay");
    const std::string builder = "Builder: Ready to upgrade a room";
    const std::string desk = "Research Desk: Ready to research";
    EXPECT_THAT(Rows(), ElementsAre(builder + "."));

    Receive(Answers::Land(1, 2));
    Receive(Answers::Requirement(912));
    Receive(R"({"iap_products": [{"product_id": "pellory.second_builder"}]})");
    // The products of the device's app store arrive some frames after the server's catalogue.
    RunFrames(6);
    // This requirement expires in 5000 seconds. A slot that is held only for a time is what the
    // row marked as rented stands for.
    Receive(Format(R"({{"user_requirements": {{"901": {{"requirement_id": 901, "level": 1, "last_updated": {0},
                       "expiry_date": {1}}}}}}})",
                   Now(), Now() + 5000));
    EXPECT_THAT(Rows(),
                ElementsAre(builder, "One More Builder: Ready to upgrade a room on sale", desk, desk + " rented."));
    player.SaveScreenshot("timer_menu_slots");

    // Both constructions get a row although one of the two builder slots was still on sale. The
    // running work takes the place of the idle builder and of the offer.
    ReceiveConstruction(2, 2);
    ReceiveConstruction(1, 6000);
    EXPECT_THAT(Rows(), ElementsAre("Building: Lv. 3 Living Room timed", "Building: Lv. 3 Kitchen timed", desk,
                                    desk + " rented."));
    // Three seconds are enough for the construction of 2 seconds, but not for the one of 6000, so
    // only one row can be completed.
    player.Advance(3);
    player.Tap("Complete");
    EXPECT_THAT(UntakenCalls(), testing::Contains(testing::HasSubstr("complete")));
}

TEST_F(TimerMenuTest, AThirdBuilderIsListedToo) {
    FinishErrands(0);
    Receive(Answers::Land(1, 2));
    // The attribute counts additional slots: 2 on top of the builder that everyone has make three
    // rows.
    Grant({{"construction_slots", 2}});
    Open("Hud/TimerMenu", "overlay");
    const std::string builder = "Builder: Ready to upgrade a room";
    EXPECT_THAT(Rows(), ElementsAre(builder, builder, builder + "."));
    for (const int landId : {1, 2, 3})
        ReceiveConstruction(landId, 6000);
    EXPECT_THAT(Rows(), ElementsAre("Building: Lv. 3 Living Room timed", "Building: Lv. 3 Kitchen timed",
                                    "Building: Lv. 3 Study timed."));
}

TEST_F(TimerMenuTest, ItsButtonHasADotForAFreeBuilderAndForFinishedWork) {
    FinishErrands(0);
    Receive(Answers::Land(1, 2));
    Open("Hud/BottomHud", "bottom_hud");
    // Any badge found below the button counts as a dot, whatever it shows. Errands are used up
    // beforehand, so they cannot cause one.
    const auto hasDot = [&] {
        player.Settle();
        return !JourneyDriver::Find("Timers").GetComponentsInChildren<BadgeController>().empty();
    };
    EXPECT_TRUE(hasDot());
    // The only builder is busy for 5 seconds, so the dot goes. After 6 seconds it returns, because
    // the finished work waits to be collected.
    ReceiveConstruction(1, 5);
    EXPECT_FALSE(hasDot());
    player.Advance(6);
    EXPECT_TRUE(hasDot());
}

TEST_F(TimerMenuTest, ARowsButtonsActOnItsOwnTimer) {
    const char* videoTime = "rewarded_video_speedup_time";
    // The attribute has to be known to the tables before it can be granted. One name serves as the
    // key of the attribute, of its group set and of the group.
    ReceiveTables(Format(R"({{"attributes": {{"{0}": {{"name": "{0}"}}}}, "attribute_group_sets": {{"{0}": {{"{0}": [
                             {{"name": "{0}", "attribute_name": "{0}", "active": true}}]}}}}}})",
                         videoTime));
    Grant({{videoTime, 300}, {"timer_help_slots", 5}, {"timer_help_amount", 60}});
    Receive(Answers::Land(1, 2));
    Receive(Answers::Requirement(912));
    Open("Hud/TimerMenu", "overlay");
    // The research began 10 seconds ago, so even with -1 second it ends after its start and counts
    // as finished.
    const auto receiveResearch = [&](int seconds, bool isHelpRequested) {
        Receive(Format(R"({{"researches": [{{"research_id": 301, "level": 2, "start_date": {0}, "completion_date": {1},
                           "help_requested": {2}}}]}})",
                       Now() - 10, Now() + seconds, isHelpRequested ? "true" : "false"));
        player.Settle();
    };
    // Taps a button twice, and expects that only one call is sent.
    const auto tapTwice = [&](const char* button, const char* path) {
        player.Tap(button);
        player.TapAt(button);
        const SentCall call = TakeCall(path);
        // One call has been taken already, so any call left on this path would come from the
        // second tap.
        EXPECT_EQ(std::ranges::count(UntakenCalls(), path), 0) << button;
        return call;
    };
    receiveResearch(6000, false);
    tapTwice("Get Help", "game/timer/request_timer_helps/").Answer();

    // Help can be requested once per timer. After that, the row offers a video in place of the
    // help button.
    receiveResearch(6000, true);
    player.SaveScreenshot("timer_menu_video");
    tapTwice("Watch Video", "game/rewarded_video/get_current_rewarded_video_watches/").Answer();
    // The ticket is requested only after the call for the watched videos is answered. It names
    // research 301, the one whose row was tapped.
    const SentCall ticket = TakeCall("game/rewarded_video/request_ticket_for_target/");
    EXPECT_THAT(ticket.Body(), testing::HasSubstr("target_key=301"));
    ticket.Refuse("No more for today");
    player.WaitFor("No more for today");
    player.PressBack();

    receiveResearch(-1, true);
    EXPECT_EQ(tapTwice("Complete", "game/requirement/complete_research/").Field("research_id"), "301");
}

TEST_F(TimerMenuTest, ErrandsAndHealingHaveARowWhileThereIsSomethingToDo) {
    ReceiveConfig(R"({"hero_health_ratio_to_treat_as_stressed": 0.5, "unfolding_overrides": {"DURATION_QUEST": 1}})");
    Open("Hud/TimerMenu", "overlay");
    EXPECT_THAT(Rows(), ElementsAre("Errands: Pick an errand to run", "Crew Errands: Pick a Crew errand to run."));
    FinishErrands(0);
    EXPECT_THAT(Rows(), ElementsAre());
    // The single refresh makes the difference to the empty menu above: the errands are still used
    // up, but their row is back and can be refreshed.
    FinishErrands(1);
    // The update time is one second later than that of FinishErrands(1), so that this answer
    // counts as the newer one.
    Receive(Format(R"({{"duration_quests": {{"last_updated": {0}, "clan_quests": [{{"id": 5, "start_date": 1}}]}}}})",
                   Now() + 2));
    Receive(R"({"group_info": null})");
    Receive(R"({"user_heroes": {"1": {"hero_type": 1, "active": true, "hero_tier": 1, "hero_rank": 1, "level": 1,
                                      "health": 1, "post_id": 11}}})");
    EXPECT_THAT(Rows(), ElementsAre("Destress: A Razeze needs to destress", "Errands: All done for now refreshable",
                                    "Crew Errands: Join a Crew to take part."));

    // Each pass adds a timer, and the first row shows the leading one. Otto takes over from Mabel,
    // ending after 400 seconds instead of 500. Juniper then leads despite her 900 seconds, because
    // rarity comes before time.
    for (const auto& [heroType, seconds, shown] :
         {std::tuple{1, 500, "Mabel"}, {2, 400, "Otto"}, {3, 900, "Juniper"}}) {
        Receive(Format(R"({{"hero_healing_timers": {{"{0}": {{"hero_type": {0}, "start_date": {1},
                           "completion_date": {2}}}}}}})",
                       heroType, Now(), Now() + seconds));
        EXPECT_EQ(Rows().at(0), Format("Destressing: {0} timed", shown)) << "the rarest, then the soonest";
    }
    player.SaveScreenshot("timer_menu_errands");
    player.Tap("Refresh");
    EXPECT_TRUE(player.SeesView("Events/DurationQuestListDialog"));
}

} // namespace
} // namespace Pellory
