/*
 * Checks the list of the player's marches, from the records the server sends to the rows, badges
 * and popups on the screen. The fixture puts a home, a rival and a lobby into the world; the tests
 * add marches, open the list and read its widget model through SubTab and MyRows. Taps go through
 * player, and TakeCall picks up the server calls that follow, so a test can refuse them or check
 * their fields. Marches that are sent again carry a higher row version than before.
 */
#include "engine/frame/frame_loop.h"
#include "game/common/attributes/attribute_store.h"
#include "game/realm/ui/march/march_loot_populator.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::IsEmpty;

constexpr const char* list = "Realm/MarchOverlay";
constexpr const char* recallCall = "game/world/recall_user_march";

const RealmKey home(SiteType::USER_CITY, 1), rival(SiteType::WORLD_PVE, 7), lobby(SiteType::LOBBY, 9);

/// The city has the player's home, a rival and a lobby.
class MarchList : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        Send({Owned(playerId, home), Record(rival, {{"level", 1}}), Record(lobby, {{"level", 1}})});
    }

    // Writes under the same source on each call, so new values replace those of the call before
    // instead of adding to them.
    static void SetSlots(float slots, float extraSlots = 0) {
        AttributeStore::Instance().WriteAttributesToStore(
            {{"concurrent_march_slots", slots}, {"extra_concurrent_march_slots", extraSlots}},
            {AttributeSourceType::SOURCE_TYPE_SIMPLE, 7777});
    }

    // Has no station, so the march counts as under way, even if its target is the lobby. Tests
    // that send the same id again count the version up, also across a deletion.
    static DictionaryRef WalkingMarch(int id, int heroType, RealmKey site = rival, int version = 1) {
        const DictionaryRef hero{{"model_type", 2}, {"component_type", 2}, {"component_id", heroType}, {"size", 60}};
        return MarchTo(site, playerId, {220, id}, "Corner <b>{0},1,,,,,101,,1,",
                       {{"components", ListRef{hero}}, {"row_version", version}});
    }
    // The lobby is both the target and the station here. The station is what tells this march from
    // one that is still walking there.
    static DictionaryRef WaitingMarch(int id) {
        return MarchTo(lobby, playerId, {220, id}, "Café,1,,,,,104,,5,",
                       {{"stationing_model_type", 1},
                        {"stationing_object_type", lobby.objectType},
                        {"stationing_object_id", lobby.objectId}});
    }

    void Open(const char* layer = "overlay") {
        model = Present({list, layer})->GetComponent<WidgetModel>();
        RunFrames();
    }
    // Runs a frame first, so that the model has taken in whatever was sent just before. In tab 0,
    // sub-tab 0 holds the player's own marches and sub-tab 1 those against the player.
    Value SubTab(int tab, int subTab) {
        RunFrames();
        return model->Item("tabs").AsList().Get(tab).Get("contents").Get("tabs").AsList().Get(subTab);
    }
    ListRef MyRows() { return SubTab(0, 0).Get("contents").Get("march_list").As<ListRef>(); }

    Handle<WidgetModel> model;
};

TEST_F(MarchList, TheSlotsUnderTheMarchesSayWhatIsFreeAndWhatCanBeHad) {
    struct Case {
        float slots, extraSlots;
        int marches;
        const char* lastCell;
        bool hasExpired;
    };
    int version = 0;
    // With one march, the list ends in an empty slot if the extra slot is there already, and in
    // the offer to get more if it isn't. In the last two cases it ends in a march, whose row has
    // no cell identifier, so AsOr gives "".
    for (const Case& sample : {Case{2.5F, 1, 1, "empty_slot", false},
                               {2, 0, 1, "get_more", false},
                               {3.5F, 1, 4, "", true},
                               {2, 0, 3, "", true}}) {
        SCOPED_TRACE(Format("{0} slots, {1} marches", sample.slots, sample.marches));
        SetSlots(sample.slots, sample.extraSlots);
        // Sends or deletes the ids 1 to 4 in each case, so nothing is left of the case before: the
        // last one removes march 4, which the third has sent. The version runs on across the
        // cases, 1 to 4 in the first and 5 to 8 in the second. March 2 heads for home, which the
        // check of row 1 relies on.
        for (int id = 1; id <= 4; ++id)
            Send({id <= sample.marches ? WalkingMarch(id, 2, id == 2 ? home : rival, ++version)
                                       : Deletion({220, id}, ++version)});
        Open();
        const ListRef rows = MyRows();
        EXPECT_EQ(rows.Get(rows.Count() - 1).Get("cell_identifier").AsOr<std::string>(""), sample.lastCell);
        if (sample.hasExpired) {
            EXPECT_EQ(rows.Get(1).Get("is_slot_timer_expired"), true) << "who comes home frees the slot";
            EXPECT_EQ(rows.Get(0).Get("has_slot_timer"), false);
        }
        player.PressBack();
    }
}

TEST_F(MarchList, WhoWaitsInTheCityIsBadgedUntilTheListHasBeenClosed) {
    SetSlots(2);
    Send({WaitingMarch(1)});
    Open();
    EXPECT_EQ(MyRows().Get(0).Get("should_badge"), true);
    EXPECT_EQ(SubTab(0, 0).Get("should_focus"), true);
    // Closing the list is what marks the waiting march as seen; opening it alone would leave the
    // badge.
    player.PressBack();
    Open();
    EXPECT_EQ(MyRows().Get(0).Get("should_badge"), false);
    const DictionaryRef marchAfterMoving = WaitingMarch(1);
    // The id and the lobby stay the same. The later arrival time makes this a new wait, which is
    // badged again.
    marchAfterMoving["arrival_time"] = Now() + 1;
    marchAfterMoving["row_version"] = 2;
    Send({marchAfterMoving});
    EXPECT_EQ(MyRows().Get(0).Get("should_badge"), true) << "who has moved on waits anew";
}

TEST_F(MarchList, AttackersAreNamedLiterallyAndSayWhomTheyWant) {
    Send({WaitingMarch(1)});
    const auto attacker = [](int id, RealmKey site, const char* description, const Value& station = {}) {
        return MarchTo(site, strangerId, {220, id}, description,
                       {{"owner_username", "<b>Ha{0}zel"}, {"stationing_model_type", station}});
    };
    Send({WalkingMarch(2, 2, lobby)});
    // Of these two attackers only the one on its way to the player's home is counted, because
    // Otto's march 2 is still walking to the lobby.
    Send({attacker(3, home, "Me,,,,,,100,1,2,"), attacker(4, lobby, "Café,,,,,,104,1,14,2")});
    Open();
    EXPECT_EQ(SubTab(0, 1).Get("tab_display_number"), 1) << "Otto has not got there yet";
    player.Tap("Against You");
    EXPECT_TRUE(player.Sees("<b>Ha{0}zel"));
    EXPECT_TRUE(player.Sees("is coming to you"));
    EXPECT_EQ(SubTab(0, 1).Get("should_focus"), true);
    // The same attacker now has a station, which means it has arrived. It stays in the list but no
    // longer draws the focus.
    Send({attacker(3, home, "Me,,,,,,100,1,2,", 3)});
    EXPECT_EQ(SubTab(0, 1).Get("should_focus"), false) << "who is there can't be kept away any more";
    // An empty owner id stands for a march without a player behind it; its row then shows the name
    // from the record.
    Send(
        {MarchTo(home, strangerId, {250, 5}, "Me,,,,,,100,1,2,", {{"owner_user_id", Value()}, {"name", "A Raccoon"}})});
    EXPECT_TRUE(player.Sees("A Raccoon")) << "whom no player has sent";
}

TEST_F(MarchList, ARecallIsSentOnceAndARefusalLeavesTheListUsable) {
    SetSlots(2);
    Send({WaitingMarch(1)});
    Open();
    player.TapAt("Recall");
    player.TapAt("Recall");
    // Both taps happen before the answer. Once this call is taken none may be left, which proves
    // that the second tap sent nothing.
    TakeCall(recallCall).Refuse("They would rather stay");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    player.WaitFor("They would rather stay");
    // The refusal must release the button, or this tap would send no call.
    player.Tap("Recall");
    EXPECT_EQ(TakeCall(recallCall).Field("march_id"), "1");
}

TEST_F(MarchList, WhatItOpensComesUpInFrontWhereverTheListIsShown) {
    SetSlots(2);
    Send({WalkingMarch(1, 2)});
    Receive(DictionaryRef{
        {"user_march_rewards",
         DictionaryRef{
             {"1", ListRef{DictionaryRef{{"march_id", 1}, {"reward_type", 1}, {"reward_id", 1}, {"amount", 500}}}}}}});
    // Shows the list on another layer than the other tests do, since its popups have to come up in
    // front there as well.
    Open("button_pop");
    player.Tap("Loot");
    player.WaitForView("Realm/MarchLootPopup");
    EXPECT_TRUE(player.Sees("Otto's Carry"));
    player.Tap("Close");
    // The offer is there because one march uses one of two slots and no extra slot is set, as in
    // the second case of the slot test.
    player.Tap("Get More");
    player.WaitForView("Realm/InsufficientMarchSlotPopup");
    EXPECT_FALSE(player.Sees("My Razezes in the City")) << "the way back to the list";
    EXPECT_TRUE(player.CanTap("Research"));
}

TEST_F(MarchList, LootIsShownUntilItsMarchHasGoneButThroughAPause) {
    Send({WalkingMarch(1, 2)});
    const auto open = [&] {
        Present({"Realm/MarchLootPopup", "modal"}, MarchLootPopulator::BuildArgs(Store().marches.At({220, 1})));
    };
    open();
    // A pause in which the march goes on existing must not close the popup. Only the deletion
    // further down ends it.
    FrameLoop::SetPaused(true);
    RunFrames();
    FrameLoop::SetPaused(false);
    player.Settle();
    EXPECT_TRUE(player.SeesView("Realm/MarchLootPopup"));
    Send({WalkingMarch(1, 2, rival, 2)});
    Send({Deletion({220, 1}, 3)});
    player.Settle();
    EXPECT_FALSE(player.SeesView("Realm/MarchLootPopup"));

    Send({WalkingMarch(1, 2, rival, 4)});
    open();
    FrameLoop::SetPaused(true);
    FrameLoop::SetPaused(false);
    // The state that arrives after the pause no longer has the march. That has to close the popup
    // just as a deletion does.
    SendGameState({});
    player.Settle();
    EXPECT_FALSE(player.SeesView("Realm/MarchLootPopup")) << "they came home meanwhile";
}

} // namespace
} // namespace Pellory
