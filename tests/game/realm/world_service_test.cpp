/*
 * The tests check how world requests are written and what the client does with the replies: when
 * it asks again, when it stops and which callback it runs. Time passes through RunSeconds, so the
 * pauses between searches can be measured without real waiting. Other tests cover the tile and
 * march time arithmetic, and the use of a shield from the item down to the server call. Calls are
 * taken in the order in which a test provokes them, and a reply often sets up the next step.
 */
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "game/realm/model/calls/nonessential_api.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/world_state_packet.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::IsEmpty;

constexpr const char* findSiteCall = "game/world/find_site";
// The site's key repeats its type and id. An answer without such a site leaves the search going.
constexpr const char* answerWithSite =
    R"json({"world_state": {"sites": {"(102, 1)": {"object_type": 102, "object_id": 1}}}})json";

// The searcher passes itself along with each callback as its owner. This lets a test end a search
// by destroying the searcher, and the two counters show which callback ran.
struct Searcher : Object {
    void Search() {
        WorldService::FindSiteWithBackOff({.level = 3},
                                          {this, [this](const Ref<WorldStatePacketWrapper>&) { ++found; }},
                                          {this, [this](const Value&, const std::string&) { ++failed; }});
    }

    int found = 0;
    int failed = 0;
};

using WorldServiceTest = RealmTest;

TEST_F(WorldServiceTest, MarchOrdersAndPollsAreWrittenAsTheServerReadsThem) {
    // The order has an activity model type but no id yet. The type is looked for in the second
    // call, after the id has been set.
    MarchOrder order{.targetType = 102,
                     .targetId = 30,
                     .targetX = 3,
                     .targetY = 4,
                     .intent = Intent::GATHERING,
                     .activityModelType = ActivityModelType::CROWD_COMBAT};
    // Heroes are written as a bracketed list in the order given, and the target's z is sent as 0
    // although the order doesn't set it.
    WorldService::SendUserReusableMarch({12, 7}, order, 300, {}, {});
    ExpectCall("game/world/send_user_reusable_march", {{"target_type", 102},
                                                       {"target_id", 30},
                                                       {"target_x", 3},
                                                       {"target_y", 4},
                                                       {"target_z", 0},
                                                       {"troops", ""},
                                                       {"heroes", "[12,7]"},
                                                       {"intent", 6},
                                                       {"rally_duration", 300}});

    order.activityModelId = 8;
    // Costs are grouped by reward type and then by id, and equal pairs are added up. Type 2 with
    // id 1 occurs twice, so 4 + 6 gives 10, while type 1 with id 5 keeps its 10.
    order.costs = {New<Cost>(RewardType(2), 1, 4), New<Cost>(RewardType(1), 5, 10), New<Cost>(RewardType(2), 1, 6)};
    WorldService::MoveUserReusableMarch(MarchType::USER_REUSABLE, 5, 1, 2, 0, order, {}, {});
    const SentCall move = TakeCall("game/world/move_user_reusable_march");
    EXPECT_EQ(move.Field("costs"), R"({"2":{"1":10},"1":{"5":10}})");
    EXPECT_EQ(move.Field("activity_model_type"), "1");
    EXPECT_FALSE(move.Field("troops"));

    Send({Record({220, 5}), Record({220, 9})});
    // The ids are written as pairs of type and id, joined by commas with no brackets around the
    // whole list.
    NonessentialAPI::GetUserMarches(Store().marches.Values(), {}, {}, false);
    EXPECT_EQ(TakeCall("game/nonessential/get_user_marches").Field("march_type_id_list"), "[220,5],[220,9]");
    // The time is given in seconds and sent in milliseconds: 12.5 becomes 12500.
    NonessentialAPI::Ping(12.5, {}, {}, {});
    ExpectCall("game/nonessential/ping/", {{"client_server_timestamp", 12500}});
}

TEST_F(WorldServiceTest, ARefreshRaisesItsFlagHoweverItEnds) {
    const auto isDone = New<ObservableObject<bool>>();
    // The site is already known here, so there is nothing to ask the server.
    WorldService::RefreshWorldState(isDone, New<Site>(), 1, 2);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    // Without a site the server is asked, and the flag stays down until the reply. Even a refusal
    // must raise it, or whoever waits for the flag would wait forever.
    WorldService::RefreshWorldState(isDone, nullptr, 1, 2);
    EXPECT_FALSE(static_cast<bool>(*isDone));
    TakeCall("game/world/get_world_state_by_coordinates").Refuse("No");
    EXPECT_TRUE(static_cast<bool>(*isDone));
}

TEST_F(WorldServiceTest, ASearchAsksEverMoreSlowlyUntilItFindsASite) {
    Searcher searcher;
    searcher.Search();
    // An answer without a site is neither a success nor a failure for the searcher. It just leads
    // to another try about one second later.
    ExpectCall(findSiteCall, {{"level", 3}}).Answer();
    RunSeconds(1.1);
    // A refusal is reported as a failure, yet the search goes on. The pause has doubled by now:
    // nothing is sent after 1.5 seconds, but a call is there after 2.1.
    TakeCall(findSiteCall).Refuse("Busy");
    RunSeconds(1.5);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    RunSeconds(0.6);
    TakeCall(findSiteCall).Answer(answerWithSite);
    // Ten seconds is longer than the next pause would be if it doubled again, so a search that
    // hadn't stopped would show up here.
    RunSeconds(10);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    EXPECT_EQ(searcher.found, 1);
    EXPECT_EQ(searcher.failed, 1);
}

TEST_F(WorldServiceTest, ASearchEndsWithTheNextOneItsOwnerOrARestart) {
    Searcher first;
    first.Search();
    // The call is kept so that it can be answered after the second search has begun. Its site then
    // comes too late to count for the first searcher.
    const SentCall firstCall = TakeCall(findSiteCall);
    Ref<Searcher> second = New<Searcher>();
    second->Search();
    firstCall.Answer(answerWithSite);
    EXPECT_EQ(first.found, 0);

    TakeCall(findSiteCall).Answer();
    // This drops the last reference while a new try is pending. The 3 seconds below exceed the
    // first pause of one second, so a search that outlived its owner would send a call.
    second = nullptr;
    RunSeconds(3);
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    first.Search();
    TakeCall(findSiteCall).Answer();
    // A try is pending again when the application stops. Logging in afterwards gives a leftover
    // search the chance to ask, so the silence means something.
    StopApplication();
    StartApplication();
    LogIn();
    RunSeconds(3);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(WorldServiceTest, PositionsRoundToEvenTilesAndBuildingsDelayAMarch) {
    // The height in the middle is 0 in each case. The coordinate's second number comes from z.
    const auto tileAt = [](float x, float z, bool bound) {
        return RealmUtility::RealmPositionToRealmCoordinate({x, 0, z}, bound);
    };
    EXPECT_EQ(tileAt(10, 20, false), (RealmCoordinate{0, 2}));
    EXPECT_EQ(tileAt(-12, 75, false), (RealmCoordinate{-2, 7}));
    // The same position as above, but bound to the map: x is raised from -2 to 0 and the other
    // number stays 7.
    EXPECT_EQ(tileAt(-12, 75, true), (RealmCoordinate{0, 7}));
    EXPECT_FALSE(RealmUtility::DoesMapContainPoint({0, 0, 0}));
    EXPECT_TRUE(RealmUtility::DoesMapContainPoint({5, 0, 5}));

    ReceiveConfig(R"({"multisite_march_delay": 100, "march_speed_base": 2, "march_speed_multipliers": {"6": 0.5}})");
    Send({Record({104, 1}), Record({102, 2}, {{"z", 1}}), Record({104, 3}, {{"x", 3}, {"y", 4}})});
    // The distance is 5. Gathering is intent 6, as in the first test, so the speed is 2 * 0.5 = 1
    // and the march takes 5 seconds, plus the delay of 100.
    EXPECT_EQ(RealmUtility::GetMarchTimeToSite({0, 0, 0}, {3, 4, 0}, Intent::GATHERING, 1), 105);
    // Idle has no multiplier, so 5 / 2 = 2.5 is added to the delay. The delay counts once for the
    // whole march.
    EXPECT_EQ(RealmUtility::GetMarchTimeToSite({3, 4, 0}, {0, 0, 1}, Intent::IDLE, 1), 102.5);
    // Both places differ only in z. There is no distance to cover, so the delay is all that
    // remains, and a march to the very same place takes no time at all.
    EXPECT_EQ(RealmUtility::GetMarchTimeToSite({0, 0, 0}, {0, 0, 1}, 1), 100);
    EXPECT_EQ(RealmUtility::GetMarchTimeToSite({0, 0, 1}, {0, 0, 1}, 1), 0);
}

using ShieldJourneyTest = JourneyTest;

TEST_F(ShieldJourneyTest, AShieldNeedsACityAndAsksBeforeItReplacesAnother) {
    const Ref<CounterUnit> sign = TechTreeStore::Tables().items[501];
    Outcome<> outcome;
    EXPECT_TRUE(CounterUnitExtension::IsUseDisabled(*sign));
    // The player has no city yet. The failure callback must run, since there is no place to cast
    // the shield on.
    WorldService::UseShield(sign->id, outcome.Success(), outcome.Failure());
    EXPECT_EQ(outcome.failures.size(), 1u);

    // The city's site_object_id leads to the site with id 1, whose position becomes the target of
    // the call below.
    ReceiveGameState(R"json({"user_city": {"site_object_id": 1},
        "world_state": {"sites": {"(100, 1)": {"object_type": 100, "object_id": 1, "x": 3, "y": 4}}}})json");
    // Shields are used one at a time, so a larger amount is an error and not a request for
    // several.
    EXPECT_THROW(CounterUnitExtension::Consume(*sign, 2), ArgumentError);
    CounterUnitExtension::Consume(*sign, 1);
    ExpectCall("game/world/apply_instant_spell",
               {{"spell_id", 501}, {"target_x", 3}, {"target_y", 4}, {"client_state", R"({"shield_expiry_time":0})"}})
        .Answer(R"({"user_city": {"site_object_id": 1, "shield_expiry_time": 2100000000}})");

    // The last answer has set an expiry time, so a shield is now active. The player is asked
    // first, and the call is sent only after OK.
    CounterUnitExtension::Consume(*sign, 1);
    player.WaitFor("Existing Do Not Disturb");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    player.Tap("OK");
    // The client state repeats the expiry time that the client knew when it asked: 0 for the first
    // shield, and now the value from the previous answer.
    EXPECT_EQ(TakeCall("game/world/apply_instant_spell").Field("client_state"), R"({"shield_expiry_time":2100000000})");
}

TEST_F(ShieldJourneyTest, TheCooldownsAreListedByLevel) {
    // The keys are differences in level, and a negative one means a higher level: -1 is listed as
    // "1+ levels higher" and 2 as "2+ levels lower".
    ReceiveConfig(R"({"battle_fury_durations": {"-1": 60, "0": 900, "2": 3600}})");
    Present({"Realm/ShieldPreventionDetail", "modal"});
    for (const char* text : {"1+ levels higher", "Same level or higher", "2+ levels lower"})
        EXPECT_TRUE(player.Sees(text)) << text;
    player.SaveScreenshot("shield_prevention_detail");
}

} // namespace
} // namespace Pellory
