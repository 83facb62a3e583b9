/*
 * Tests the screens around group attacks: the detail dialog, the choice of a duration and the view
 * of a march that helps. The fixture builds a rally from three records, the leader's march and the
 * activities for the fight and the gathering, and sends them as the server would. The tests then
 * open a screen, change or delete records, and check that the buttons, the messages and the screen
 * itself follow.
 */
#include "engine/frame/frame_loop.h"
#include "game/common/attributes/attribute_store.h"
#include "game/core/stores/config_store.h"
#include "game/realm/ui/rally/rally_detail_view_populator.h"
#include "game/realm/ui/rally/rally_duration_setup_view_populator.h"
#include "game/realm/ui/rally/reinforcer_info_view_populator.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

constexpr const char* detail = "Realm/RallyDetailDialog";
constexpr const char* duration = "Realm/RallyDurationPopup";
constexpr const char* info = "Realm/ReinforcerInfoDialog";

// The fight and the gathering share the id 50 and differ by type. Descriptions of marches refer to
// them with both numbers, such as 300 and 50 for the fight.
const RealmKey home(SiteType::USER_CITY, 1), matesHome(SiteType::USER_CITY, 2), strangersHome(SiteType::USER_CITY, 9),
    rival(SiteType::WORLD_PVE, 7), leader(220, 1), combat(300, 50), gathering(301, 50);

/// In these tests, the city has a rival and three homes: those of the player, a crewmate and a stranger. The player has
/// one hero, Otto.
class RallyScreens : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        Receive(DictionaryRef{{"user_heroes", DictionaryRef{{"2", DictionaryRef{{"hero_type", 2},
                                                                                {"active", true},
                                                                                {"unlocked", true},
                                                                                {"hero_tier", 1},
                                                                                {"hero_rank", 1},
                                                                                {"level", 1},
                                                                                {"health", 200},
                                                                                {"post_id", 12}}}}}});
        SetAttributes({{"concurrent_march_slots", 2}, {"rally_unlock", 1}});
        Send({Owned(playerId, home), Owned(mateId, matesHome), Owned(strangerId, strangersHome),
              Record(rival, {{"level", 1}})});
    }

    // Writes under the same source each time, which replaces what that source gave before. So a
    // test takes an attribute away by leaving it out, as with `rally_unlock`.
    static void SetAttributes(const Dictionary<std::string, float>& attributes) {
        AttributeStore::Instance().WriteAttributesToStore(attributes, {AttributeSourceType::SOURCE_TYPE_SIMPLE, 7777});
    }

    static DictionaryRef Component(int type, int id, int size) {
        return {{"model_type", 2}, {"component_type", type}, {"component_id", id}, {"size", size}};
    }

    /// Returns the march that leads a rally. It still waits for other marches, and `joined` of them have already come.
    DictionaryRef Rally(int ownerId, RealmKey target, int joined, const DictionaryRef& members = {}) {
        // Against the rival, the description has 0 in place of the target's id and ends in 3.
        // Against a home, it has the id and ends in 4.
        const bool isPve = target == rival;
        // The march sets out after 60 seconds and arrives after 70, when the fight is scheduled.
        // Component 15 holds the room for 4 marches and component 16 the number that have joined,
        // so a `joined` of 4 means full.
        const DictionaryRef march =
            MarchTo(target, ownerId, leader,
                    Format("<b>Party,1,,50,{0},300,{1},{2},{3},", ownerId, target.objectType,
                           isPve ? 0 : target.objectId, isPve ? 3 : 4),
                    {{"level", 2},
                     {"size", 1},
                     {"source_site_object_type", home.objectType},
                     {"source_site_object_id", ownerId},
                     {"departure_time", Now()},
                     {"source_time", Now() + 60},
                     {"destination_time", Now() + 70},
                     {"arrival_time", Now() + 70},
                     {"components", ListRef{Component(2, 2, 60), Component(15, 0, 4), Component(16, 0, joined)}}});
        // The caller's members go in last, so they replace defaults of the same name. The const
        // covers the reference and not the dictionary behind it, which is why this may write to
        // it.
        for (const auto& [key, value] : members)
            march[key] = value;
        return march;
    }
    std::vector<DictionaryRef> RallyActivities(int ownerId, RealmKey target) {
        const DictionaryRef fight = Owned(ownerId, combat,
                                          {{"level", 2},
                                           {"scheduled_time", Now() + 70},
                                           {"site_object_type", target.objectType},
                                           {"site_object_id", target.objectId}});
        const DictionaryRef meeting = Owned(
            ownerId, gathering, {{"state", 1}, {"site_object_type", home.objectType}, {"site_object_id", ownerId}});
        return {fight, meeting};
    }
    // Sends the two activities and the march in one batch. It has to run before `Open`, which
    // looks up the leading march in the store.
    void StartRally(int ownerId, RealmKey target, int joined = 0) {
        std::vector<DictionaryRef> records = RallyActivities(ownerId, target);
        records.push_back(Rally(ownerId, target, joined));
        Send(records);
    }

    void Open() {
        model = Present({detail, "dialog"}, RallyDetailViewPopulator::BuildArgs(Store().marches.At(leader)))
                    ->GetComponent<WidgetModel>();
        RunFrames();
    }

    Handle<WidgetModel> model;
};

TEST_F(RallyScreens, ACrewmatesRallyIsJoinedUnlessItIsFullLockedOrJoinedAlready) {
    StartRally(mateId, rival);
    Open();
    EXPECT_TRUE(player.Sees("<b>Party"));
    player.Tap("Join");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.PressBack();

    SetAttributes({{"concurrent_march_slots", 2}});
    player.Tap("Join");
    player.WaitFor("To join rallies (group attacks), research “Group Drama” first!");

    SetAttributes({{"concurrent_march_slots", 2}, {"rally_unlock", 1}});
    // All 4 places are taken now, and `row_version` marks this as a newer state of the same march.
    Send({Rally(mateId, rival, 4, {{"row_version", 2}})});
    player.Tap("Join");
    player.WaitFor("There's no room for more Razezes.");

    // The player's march goes to the leader's home for the gathering, named by 301 and 50. The
    // rally is still full, so the message also shows that taking part already is checked before
    // the lack of room.
    Send({MarchTo(matesHome, playerId, {220, 2}, "Party,1,,50,2,301,100,2,12,")});
    player.Tap("Join");
    player.WaitFor("One of your Razezes is already taking part.");
    EXPECT_FALSE(player.SeesView("Realm/MarchSelectionDialog"));
}

TEST_F(RallyScreens, NobodyJoinsARallyThatTurnsBackWhileTheyAreChosen) {
    StartRally(mateId, rival);
    Open();
    player.Tap("Join");
    player.WaitForView("Realm/MarchSelectionDialog");
    EXPECT_FALSE(player.Sees("This rally has already left"));
    // A rally whose target is its leader's own home is on the way back. The selection learns this
    // while it is open and must not send a march any more.
    Send({Rally(mateId, matesHome, 0, {{"row_version", 2}})});
    player.Settle();
    EXPECT_TRUE(player.Sees("This rally has already left"));
    // Clears the calls made until now, so that the check at the end sees just those that the tap
    // on Send would cause.
    UntakenCalls();
    player.Tap("Send");
    player.Settle();
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

TEST_F(RallyScreens, WhoTakesPartIsShownOnceHoweverOftenTheyAreTapped) {
    constexpr const char* heroesCall = "game/user/get_user_heroes_at_location/";
    StartRally(playerId, rival, 1);
    Send({MarchTo(home, mateId, {220, 2}, "Party,1,,50,1,301,100,1,12,", {{"owner_username", "Willow"}})});
    Open();
    // Both taps happen before an answer comes, so two calls are open. Their two answers must give
    // one view, which a single press of Back closes.
    player.Tap("Willow");
    player.Tap("Willow");
    constexpr const char* answer = R"({"other_users_heroes_shallow_stats": {"2": [{"hero_type": 2, "level": 7}]}})";
    TakeCall(heroesCall).Answer(answer);
    TakeCall(heroesCall).Answer(answer);
    player.WaitForView(info);
    player.PressBack();
    player.Settle();
    EXPECT_FALSE(player.SeesView(info));
}

TEST_F(RallyScreens, OnlyTheLeaderCallsARallyOffAndItClosesOnceTheyTurnBack) {
    StartRally(playerId, strangersHome);
    Open();
    EXPECT_FALSE(player.Sees("Join"));
    player.Tap("Cancel Rally");
    // A refusal leaves the dialog open. It closes later, when the record shows the march on its
    // way home.
    TakeCall("game/world/recall_user_march").Refuse("They are off already");
    player.WaitFor("They are off already");
    EXPECT_TRUE(player.SeesView(detail));
    Send({Rally(playerId, home, 0, {{"row_version", 2}})});
    player.Settle();
    EXPECT_FALSE(player.SeesView(detail));
}

TEST_F(RallyScreens, AfterAPauseItClosesIfTheRallyHasEnded) {
    for (const int ownerId : {playerId, mateId}) {
        StartRally(ownerId, rival);
        Open();
        // The pause alone must not close the dialog, since the rally is still in the store. The
        // empty game state then takes the rally away, which has to close it for the player's own
        // rally and for a crewmate's.
        FrameLoop::SetPaused(true);
        FrameLoop::SetPaused(false);
        player.Settle();
        EXPECT_TRUE(player.SeesView(detail));
        SendGameState({});
        player.Settle();
        EXPECT_FALSE(player.SeesView(detail)) << ownerId;
    }
}

TEST_F(RallyScreens, ACrewmateIsDefendedAgainstAStrangersRallyButNobodyWhoseHomeIsUnknown) {
    StartRally(strangerId, matesHome, 2);
    Store().sites.At(matesHome)->components = {FromJson<Ref<RealmComponent>>(R"({"component_type": 10, "size": 3})")};
    Open();
    EXPECT_FALSE(player.Sees("Join"));
    // The null owner makes this a rally without a player behind it, so the screen takes the name
    // from the record itself.
    Send({Rally(strangerId, matesHome, 2, {{"row_version", 2}, {"owner_user_id", Value()}, {"name", "A Raccoon"}})});
    EXPECT_TRUE(player.Sees("A Raccoon")) << "whom no player has sent";
    player.Tap("Help Defend");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.PressBack();
    // Once the home's record is gone, the client can't tell whom the player would defend, so the
    // button disappears. The dialog stays until the activity of the fight is deleted too.
    Send({Deletion(matesHome, 2)});
    EXPECT_FALSE(player.Sees("Help Defend"));
    EXPECT_TRUE(player.SeesView(detail));

    Send({Deletion(combat, 2)});
    player.Settle();
    EXPECT_FALSE(player.SeesView(detail)) << "it has been called off";
}

TEST_F(RallyScreens, TheDurationsOnOfferAreThoseThatThePlayerHasUnlocked) {
    std::vector<uint64_t> chosenDurations;
    const auto open = [&] {
        Present({duration, "sub_dialog"},
                RallyDurationSetupViewPopulator::BuildArgs(
                    Store().sites.At(rival), [&](uint64_t seconds) { chosenDurations.push_back(seconds); }));
    };
    // The keys are seconds. Here 300 with the value 0 is on offer and 600 with the value 1 is not,
    // and choosing 5 minutes hands 300 to the callback.
    ReceiveConfig(R"({"rally_duration_levels": {"600": 1, "300": 0, "60": 0}})");
    open();
    EXPECT_FALSE(player.Sees("10 minutes"));
    player.Tap("5 minutes");
    player.Tap("Continue");
    EXPECT_FALSE(player.SeesView(duration));
    EXPECT_THAT(chosenDurations, ElementsAre(300));

    // Without arguments there is no callback to take the duration, but the popup still has to
    // close.
    Present({duration, "sub_dialog"}, {});
    player.Tap("Continue");
    EXPECT_FALSE(player.SeesView(duration)) << "though nobody asked for one";

    ReceiveConfig(R"({"rally_duration_levels": {}})");
    open();
    player.Tap("Continue");
    EXPECT_FALSE(player.SeesView(duration));
    EXPECT_THAT(chosenDurations, ElementsAre(300)) << "none was on offer";
}

TEST_F(RallyScreens, WhoDefendsThePlayersHomeCanBeSentBack) {
    const DictionaryRef defender =
        MarchTo(home, mateId, {220, 3}, "Me,5,,1,,302,100,1,10,",
                {{"owner_username", "Wil<b>low"}, {"components", ListRef{Component(2, 2, 60)}}});
    Send({defender});
    Present({info, "sub_dialog"}, ReinforcerInfoViewPopulator::BuildArgs(Store().marches.At({220, 3}), nullptr));
    EXPECT_TRUE(player.Sees("Wil<b>low"));
    // A refusal must leave the view and its button usable, so that a second try reaches the
    // server. The view closes once that try succeeds.
    player.Tap("Send Back");
    TakeCall("game/world/return_other_user_march").Refuse("They insist");
    player.WaitFor("They insist");
    player.Tap("Send Back");
    TakeCall("game/world/return_other_user_march").Answer();
    player.Settle();
    EXPECT_FALSE(player.SeesView(info));
}

} // namespace
} // namespace Pellory
