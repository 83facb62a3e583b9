/*
 * Checks what the game works out from the realm records it has received: threats, rallies,
 * descriptions, names, polling and march slots. A test sends records through the fixture, which
 * puts them in the store, and then asks the services and extensions about them. Most results
 * depend on several records together, so a record that seems idle is often there to be left out.
 * Where the game would move the camera, a RecordingRealmScene on the stack takes the requests.
 */
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/marches/march_utility.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/interior.h"
#include "game/realm/records/world_pve.h"
#include "tests/game/realm/realm_fixture.h"

namespace Pellory {
namespace {

const RealmKey myCity(100, 1), matesCity(100, 2), boss(101, 3), node(102, 4);

class RealmQueryTest : public RealmTest {
protected:
    static Ref<March> MarchOf(int64_t id) { return Store().marches.Get({220, id}); }

    /// Receives a march, and returns the record that the store has of it.
    Ref<March> SendMarch(const DictionaryRef& march) {
        Send({march});
        return Store().marches.At({march.At("object_type").As<int>(), march.At("object_id").As<int64_t>()});
    }

    // The host is a site or an activity, since types from 200 up are all sent with model type 3.
    // The arrival lies ten seconds back, so the march counts as already there.
    static DictionaryRef StationedIn(RealmKey host) {
        return {{"stationing_model_type", host.objectType < 200 ? 1 : 3},
                {"stationing_object_type", host.objectType},
                {"stationing_object_id", host.objectId},
                {"arrival_time", Now() - 10}};
    }

    // `start` and `end` are seconds relative to now, so a negative `end` makes an activity that is
    // already over.
    static DictionaryRef ActivityAt(int ownerId, RealmKey key, RealmKey site, int start, int end) {
        return Owned(ownerId, key,
                     {{"site_object_type", site.objectType},
                      {"site_object_id", site.objectId},
                      {"start_time", Now() + start},
                      {"end_time", Now() + end}});
    }
};

TEST(MarchMovement, CountsBackFromTheDestination) {
    March march;
    march.destinationX = 10;
    march.speed = 0.5f;
    march.sourceTime = 100;
    march.destinationTime = 110;
    const auto at = &DateTime::FromUnixSeconds;
    // The tile is the destination less speed times the seconds left, rounded with halves going to
    // the even number. At 101 that is 10 - 9 * 0.5 = 5.5, so 6; at 103 it is 6.5, so 6 again; at
    // 105 it is 7.5, so 8. At the source time the march stands at its source, although the formula
    // would give 5.
    for (const auto [time, x] : {std::pair{100, 0}, {101, 6}, {103, 6}, {105, 8}, {110, 10}})
        EXPECT_EQ(MarchExtension::GetCoordinate(march, at(time)), (RealmCoordinate{x, 0})) << time;
    // A tile is 10 units wide and positions refer to its middle: 7.5 * 10 + 5 = 80, and for y = 0
    // the third component is 5.
    EXPECT_EQ(MarchExtension::GetPosition(march, at(105)), (Vector3{80, 0, 5}));
    EXPECT_EQ(MarchExtension::GetProgress(march, at(105)), 0.5);

    // With no travel time the two methods differ: the tile is already the destination, while the
    // position is still the source.
    march.destinationTime = 100;
    EXPECT_EQ(MarchExtension::GetCoordinate(march, at(100)).x, 10);
    EXPECT_EQ(MarchExtension::GetPosition(march, at(100)), march.SourcePosition());
}

TEST(MarchMovement, KeepsTheOrderOfItsSinglePrecisionProducts) {
    March march;
    march.destinationX = 37;
    march.destinationY = 91;
    march.speed = 0.137f;
    march.destinationTime = 700;
    const float dx = 37 / std::sqrt(37.0f * 37 + 91 * 91);
    for (int left = 1; left < 700; ++left) {
        // The comparison has no tolerance, so the product must be formed in this order, in single
        // precision. 375 is the middle of tile 37, 37 * 10 + 5. Regrouping the factors can change
        // the last bit for some values of `left`.
        ASSERT_EQ(MarchExtension::GetPosition(march, DateTime::FromUnixSeconds(700 - left)).x,
                  375 - dx * 0.137f * static_cast<float>(left) * 10);
    }
}

TEST_F(RealmQueryTest, ListsEachThreatOnce) {
    // Marches 1 and 2 name both the player and the player's march 5000000000, an id too large for
    // 32 bits, yet are listed once. March 3 belongs to rally 70, which is known, and march 4 to
    // rally 71, for which there is no record. March 5 has state 3, march 6 is a crew mate's, and
    // march 8 targets neither a user nor a march. March 7 heads for a mate's city.
    Send({Owned(playerId, myCity), Owned(mateId, matesCity), Owned(playerId, node),
          MarchTo(node, playerId, {220, 5'000'000'000}, ",,,,,,,,6", StationedIn(node)),
          MarchTo(node, strangerId, {220, 1}, ",,,,,,,1,7,5000000000", {{"arrival_time", 30}}),
          MarchTo(node, strangerId, {201, 2}, ",,,,,,,1,,5000000000", {{"arrival_time", 20}}),
          MarchTo(myCity, strangerId, {220, 3}, ",,,70,,,,,4", {{"level", 2}, {"arrival_time", 10}}),
          MarchTo(myCity, strangerId, {220, 4}, ",,,71,,,,,4", {{"level", 2}}),
          MarchTo(myCity, strangerId, {220, 5}, ",,,,,,,,2", {{"state", 3}}),
          MarchTo(myCity, mateId, {220, 6}, ",,,,,,,,2"),
          MarchTo(node, strangerId, {220, 8}, ",,,,,,,,6", StationedIn({304, 9})),
          MarchTo(matesCity, strangerId, {250, 7}, ",,,,,,,,2", {{"arrival_time", 40}}), Record({300, 70})});

    EXPECT_EQ(
        Ids(RealmService::GetEnemyMarches(/*includeRallyMarches=*/false, /*includeClanSites=*/false, /*sorted=*/false)),
        (IdList{1, 2}));
    // Rallies add march 3 and crew sites add march 7. Sorting goes by arrival time: 10, 20, 30,
    // 40.
    EXPECT_EQ(
        Ids(RealmService::GetEnemyMarches(/*includeRallyMarches=*/true, /*includeClanSites=*/true, /*sorted=*/true)),
        (IdList{3, 2, 1, 7}));
    EXPECT_EQ(Ids(RealmService::GetEnemyRallyMarches()), IdList{3});
    EXPECT_EQ(RealmService::GetHostileMarchAndRallyCount(), 4);
}

TEST_F(RealmQueryTest, AJoinerFindsItsRallyOnceTheLeaderIsKnown) {
    // The march goes to the mate's city to join activity 50. Until the leader's march is known,
    // nothing tells where the rally is bound, so there is no final destination.
    const Ref<March> joiner = SendMarch(MarchTo(matesCity, playerId, {220, 11}, ",,,50,,301,,,12"));
    EXPECT_FALSE(joiner->FinalDestinationSiteKey());

    // March 12 is a decoy with the same intent and target city but activity 99, so it must not be
    // taken for a member of this rally.
    Send({Owned(mateId, matesCity), Record({300, 50}), MarchTo(matesCity, 3, {220, 12}, ",,,99,,301,,,12"),
          MarchTo(boss, mateId, {220, 10}, ",,,50,,,,,3",
                  {{"level", 2}, {"source_site_object_type", 100}, {"source_site_object_id", mateId}})});
    EXPECT_EQ(RealmService::GetClanRallyLeaderMarch(joiner), MarchOf(10));
    EXPECT_EQ(Ids(RealmService::GetClanRallyMarches()), IdList{10});
    EXPECT_EQ(Ids(RealmService::GetOurJoinedMarchesByUserId(MarchOf(10), /*includeInitiator=*/true).Values()),
              IdList{10});
    // The joiner refers to activity (301, 50), not (300, 50). It counts as joined only once that
    // record has arrived, even though the ids are equal.
    Send({Record({301, 50})});
    EXPECT_EQ(Ids(RealmService::GetOurJoinedMarchesByUserId(MarchOf(10), /*includeInitiator=*/true).Values()),
              (IdList{10, 11}));

    Send({Deletion({220, 10})});
    // The joiner keeps the destination it learned from the leader, even after the leader's march
    // is gone.
    EXPECT_EQ(joiner->FinalDestinationSiteKey(), boss);
    EXPECT_EQ(Ids(RealmService::GetClanRallyMarches()), IdList{});
}

TEST_F(RealmQueryTest, KnowsWhatCanBeRecalledOrCancelled) {
    // Activity 50 is still running and activity 51 ended five seconds ago. That alone separates
    // the two rows for the boss with intent 1: the march in activity 50 can be neither recalled
    // nor cancelled, the one in 51 can be both.
    Send({ActivityAt(playerId, {300, 50}, boss, -5, 5), ActivityAt(playerId, {300, 51}, boss, -9, -5)});
    struct Case {
        DictionaryRef march;
        bool recallable, cancellable;
    };
    int row = 0;
    for (const auto& [record, recallable, cancellable] : std::vector<Case>{
             {MarchTo(node, playerId, {220, 1}, ",,,,,,,,6"), true, true},
             {MarchTo(node, playerId, {220, 1}, ",,,,,,,,6", StationedIn(node)), true, true},
             {MarchTo(node, playerId, {220, 1}, ",,,,,,,,5", StationedIn(node)), true, false},
             {MarchTo(node, playerId, {220, 1}, ",,,,,,,,6", {{"state", 3}}), true, false},
             {MarchTo(myCity, playerId, {220, 1}, ",,,,,,,,6"), false, false},
             {MarchTo(matesCity, playerId, {220, 1}, ",,,,,,,,11"), false, false},
             {MarchTo(matesCity, playerId, {220, 1}, ",,,50,,300,,,13"), true, false},
             {MarchTo(boss, playerId, {220, 1}, ",,,50,,300,,,1"), false, false},
             {MarchTo(boss, playerId, {220, 1}, ",,,51,,300,,,1"), true, true},
             {MarchTo(node, mateId, {220, 2}, ",,,,,,,,6"), false, false},
         }) {
        const Ref<March> march = SendMarch(record);
        EXPECT_EQ(MarchExtension::Recallable(*march), recallable) << "row " << ++row;
        EXPECT_EQ(MarchExtension::Cancellable(*march), cancellable) << "row " << row;
    }
}

TEST_F(RealmQueryTest, DescribesMarchesByTheServersTime) {
    Receive(DictionaryRef{{"server_time", Now() - 3600}});
    RunFrames();
    const RealmKey wonder(110, 5), contested(102, 6), taken(102, 7);
    // Activity (304, 2) ends at the moment of sending, so a march in it reads "Loading..." while
    // one in (304, 1) reads as collecting. The rival's activity at `contested` turns gathering
    // into defending, and the player's own at `taken` goes with intent 7.
    Send({Record(boss, {{"level", 2}}), ActivityAt(playerId, {304, 1}, node, -10, 60),
          ActivityAt(playerId, {304, 2}, node, -10, 0), ActivityAt(playerId, {305, 3}, wonder, -10, 60),
          ActivityAt(strangerId, {300, 4}, contested, -5, 60), ActivityAt(playerId, {300, 5}, taken, -10, 60)});
    const auto myMarch = [](RealmKey site, int type, const std::string& intent, const DictionaryRef& members = {}) {
        // The target is named "{1}", which looks like a format argument and has to appear
        // unchanged in the texts that name the target. The commas put `intent` in the ninth slot.
        return MarchTo(site, playerId, {type, 1}, "{1},,,,,,,," + intent, members);
    };
    for (const auto& [record, text] : std::vector<std::pair<DictionaryRef, std::string>>{
             {myMarch(node, 220, "6"), "Heading to {1}"},
             {myMarch(myCity, 220, "6"), "Returning from {1}"},
             {myMarch(matesCity, 205, ""), "Sending to {1}"},
             {myMarch(boss, 220, "3", {{"level", 2}, {"source_time", Now() + 5}}), "Leaves in"},
             {myMarch(boss, 220, "1", StationedIn(boss)), "Collaborating at {1}"},
             {myMarch(node, 220, "6", StationedIn({304, 1})), "Collecting  at {1}"},
             {myMarch(node, 220, "6", StationedIn({304, 2})), "Loading..."},
             {myMarch(contested, 220, "6", StationedIn({304, 1})), "Defending {1}"},
             {myMarch(taken, 220, "7", StationedIn({304, 1})), "Causing drama at {1}"},
             {myMarch(wonder, 208, "", StationedIn({305, 3})), "Capturing {1}"},
             {myMarch(wonder, 208, "", StationedIn(wonder)), "Occupying {1}"},
             {myMarch(node, 220, "junk", StationedIn(node)), "Doing something at {1}"},
         })
        EXPECT_EQ(MarchExtension::GetMarchLongDescription(*SendMarch(record)), text);

    RunSeconds(0.5f);
    const Ref<March> leaving = SendMarch(myMarch(boss, 220, "3", {{"level", 2}, {"source_time", Now() + 1}}));
    EXPECT_EQ(MarchExtension::GetMarchLongDescription(*leaving), "Heading to {1}")
        << "the server may be ahead by less than a second, and tells of it only once";
}

TEST_F(RealmQueryTest, ANodeDrainsSteadilyAndOnPastItsEnd) {
    const Ref<Activity> gathering = New<Activity>();
    gathering->size = 400;
    // The amount falls from 1000 at the start to the activity's size of 400 at the end: 600 in 600
    // seconds, or 1 a second. After 900 seconds 100 are left, and after 2000 the result stops at
    // 0. A duration of 0 leaves the amount untouched. The tolerance of 1 allows for a second
    // passing.
    for (const auto [elapsed, duration, left] :
         {std::tuple{300, 600, 700}, {900, 600, 100}, {2000, 600, 0}, {300, 0, 1000}}) {
        gathering->startTime = Now() - elapsed;
        gathering->endTime = Now() - elapsed + duration;
        EXPECT_NEAR(ActivityExtension::GetCurrentNodeAmount(gathering, 1000), left, 1);
    }
}

TEST_F(RealmQueryTest, ASiteTakesItsNameAndHeroesFromTheTables) {
    const auto hero = [](int type) {
        return DictionaryRef{{"component_type", 2}, {"component_id", type}, {"size", 7}};
    };
    // Hero 999 and level 999 are in no table. The hero is left out of the result with one logged
    // error, and the site falls back to the name in its record and to level 0. A state that
    // expires right now no longer shields.
    Send({Record(boss, {{"level", 3}, {"components", ListRef{hero(101), hero(999)}}}),
          Record(node, {{"level", 999}, {"name", "Stall"}, {"state", 1}, {"state_expiry_time", Now()}})});
    const Site& known = *Store().sites.At(boss);
    EXPECT_EQ(known.DisplayName(), "Party Crashers");
    EXPECT_TRUE(known.IsTitanSite());
    EXPECT_EQ(SiteExtension::GetPveHeroData(known).Keys(), std::vector{101});
    EXPECT_EQ(log.TakeErrors().size(), 1u);

    const Site& unknown = *Store().sites.At(node);
    EXPECT_EQ(unknown.DisplayName(), "Stall");
    EXPECT_EQ(unknown.SiteTypeLevel(), 0);
    EXPECT_FALSE(unknown.IsShielded());
}

TEST_F(RealmQueryTest, ABuildingOrdersItsFloorsAndVisitors) {
    const auto walking = [](int ownerId, int id, int from, int to, int arrival) {
        return Owned(ownerId, {220, id},
                     {{"source_x", from},
                      {"destination_x", to},
                      {"source_time", Now() - 200},
                      {"destination_time", Now() + arrival},
                      {"arrival_time", Now() + arrival}});
    };
    // Low floors sort by z, but the two from 1,000,000 up sort by expiry, 5 before 9. Of the
    // visitors, the player's own come first, by arrival: march 3 came 50 seconds ago and march 2
    // came 10 seconds ago. The stranger's march 1 follows, although it arrived before both.
    Send({Record({101, 1}, {{"z", 1'000'000}, {"state_expiry_time", 9}}), Record({101, 2}, {{"z", 2}}),
          Record({101, 3}, {{"z", 1'000'001}, {"state_expiry_time", 5}}), Record({104, 4}),
          walking(strangerId, 1, 5, 0, -90), walking(playerId, 2, 5, 0, -10), walking(playerId, 3, 5, 0, -50),
          walking(playerId, 4, 0, 5, 10), walking(playerId, 5, 5, 0, 30)});
    EXPECT_EQ(RealmService::GetSortedZsForMultiSite(*RealmService::GetSiteAt(0, 0)),
              (std::vector{0, 2, 1'000'001, 1'000'000}));
    EXPECT_EQ(Ids(MultiSiteMarchUtils::GetPrioritizedMarchesInMultiSite({0, 0})), (IdList{3, 2, 1}));
    // March 4 left this tile long ago and its arrival in 10 seconds is elsewhere, so the next
    // event here is march 5 arriving in 30.
    EXPECT_EQ(MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime({0, 0}), MarchOf(5)->DestinationDateTime());

    RecordingRealmScene scene;
    MarchUtility::GoToMarchInRealm(MarchOf(1), nullptr);
    MarchUtility::GoToMarch(MarchOf(2), nullptr);
    scene.isRunning = false;
    MarchUtility::GoToMarch(MarchOf(2), nullptr);
    MarchUtility::GoToMarch(MarchOf(5), nullptr);
    // The numbers in "enter 1 2" are the type and zone that the recording scene gives for every
    // tile. March 5 is still walking, so the realm is shown before the focus moves to it.
    EXPECT_EQ(Join(scene.steps, ", "), "X: 0 Y: 0, focus 2, enter 1 2, track 2, realm, focus 5");
}

TEST_F(RealmQueryTest, InteriorsGoByTheWorldsMaturity) {
    ReceiveConfig(R"({"world_maturity_tags": ["Old"]})");
    const auto tag = [](int worldId, const char* text, int end) {
        return DictionaryRef{{"world_id", worldId}, {"tag", text}, {"end_date", Now() + end}};
    };
    // None of these tags counts: the first is for world 2, "Sunny" is not in the configured
    // maturity tags, and the last has ended. The player's world is 1, so the interior is looked up
    // without a tag.
    Receive(DictionaryRef{{"world_tags", ListRef{tag(2, "Old", 9), tag(1, "Sunny", 9), tag(1, "Old", -9)}}});
    EXPECT_EQ(InteriorMappingUtils::GetMultiSiteName(1, 2), "Grand Arcade");

    Receive(DictionaryRef{{"world_tags", ListRef{tag(1, "Old", 9)}}});
    EXPECT_EQ(InteriorMappingUtils::GetMultiSiteId(1, 2), -1);
    EXPECT_TRUE(Contains(log.TakeErrors().at(0), "No interior mapping for 1 zone 2 tag Old"));
}

TEST_F(RealmQueryTest, PollsAroundTheCityOrUnderTheCamera) {
    // The city at (16, 15) lies in segment 11, and the area around it reaches past x = 20 into 12
    // but stays within row 1. Segment 9 comes from the march, whose destination x of 500 is
    // limited to the last column of row 0.
    Send({Owned(playerId, myCity, {{"x", 16}, {"y", 15}}), Owned(playerId, {220, 1}, {{"destination_x", 500}})});
    EXPECT_TRUE(RealmService::ShouldPollRealm());
    EXPECT_EQ(RealmService::GetRelevantSegmentIds(/*alwaysIncludeUserCity=*/false), (HashSet<int>{11, 12, 9}));

    RecordingRealmScene scene;
    // x from 50 to 59 stays in column 5, while y from 50 to 60 touches rows 5 and 6, hence 55 and
    // 65. The camera's range replaces the city's area, but the march's segment remains.
    scene.pollRange = {50, 59, 50, 60};
    scene.glide = 21;
    EXPECT_FALSE(RealmService::ShouldPollRealm());
    EXPECT_EQ(RealmService::GetRelevantSegmentIds(/*alwaysIncludeUserCity=*/false), (HashSet<int>{55, 65, 9}));

    scene.isRunning = false;
    scene.interior = New<MultiSite>(RealmCoordinate{0, 90});
    EXPECT_EQ(RealmService::GetRelevantSegmentIds(/*alwaysIncludeUserCity=*/false), (HashSet<int>{90, 11, 12, 9}));
}

TEST_F(RealmQueryTest, AMarchThatMovesFreesItsOwnSlot) {
    Receive(R"({"user_requirements": {"900": {"requirement_id": 900, "level": 1}}})");
    EXPECT_TRUE(RealmService::AreMarchSlotsAvailable(/*movingExistingMarch=*/false));
    // The expectations fit exactly two slots. Two marches fill them, including the one on its way
    // home; without the one being moved, a single march is below the limit.
    Send({MarchTo(node, playerId, {220, 1}, ""), MarchTo(myCity, playerId, {220, 2}, "")});
    EXPECT_FALSE(RealmService::AreMarchSlotsAvailable(/*movingExistingMarch=*/false));
    EXPECT_TRUE(RealmService::AreMarchSlotsAvailable(/*movingExistingMarch=*/true));
}

TEST_F(RealmQueryTest, SaysWhyAMarchCannotBeMoved) {
    // The manager may already exist, and a second one is not wanted.
    if (!PelloryToastManager::TryInstance())
        SceneNode::Create("Toasts")->AddComponent<PelloryToastManager>();
    std::vector<std::string> shownMessages;
    PelloryToastManager::Instance().DisableToastType(ToastType::MarchError, [&](const ToastDatum<ToastType>& toast) {
        shownMessages.push_back(toast.args.At("message").As<std::string>());
        return true;
    });
    Send({MarchTo(boss, playerId, {220, 1}, ",,,,,,,,3", {{"destination_z", 2}}),
          MarchTo(node, playerId, {220, 2}, ",,,,,,,,6", StationedIn(node))});

    // March 2 stands at its node and may leave, so neither call shows a message. March 1 is still
    // walking to a rally, and the two checks refuse it with different texts, in the order of the
    // calls.
    EXPECT_TRUE(RealmService::ValidateIfMarchIsMovableFromRealmLocation(MarchType::USER_REUSABLE, 2));
    EXPECT_TRUE(RealmService::ValidateIfIntentIsMovable(Intent::IDLE, MarchType::USER_REUSABLE, 2));
    EXPECT_FALSE(RealmService::ValidateIfMarchIsMovableFromRealmLocation(MarchType::USER_REUSABLE, 1));
    EXPECT_FALSE(RealmService::ValidateIfIntentIsMovable(Intent::RALLY_PVE, MarchType::USER_REUSABLE, 1));
    EXPECT_EQ(Join(shownMessages, "|"), "Razeze is already walking!|That Razeze can't leave their current activity. "
                                        "You may have to wait or send someone else.");
}

TEST_F(RealmQueryTest, LootOutlastsAMarchOfAnotherTypeWithTheSameId) {
    const Ref<March> myMarch = SendMarch(MarchTo(node, playerId, {220, 7}, ",,,,,,,,6"));
    // Rewards are filed under the march id alone, without its type. Deleting march (250, 7) must
    // therefore not clear the loot of march (220, 7), which goes only with its own march.
    Receive(R"({"user_march_rewards": {"7": [{"reward_type": 1, "reward_id": 1, "amount": 3}]}})");
    Send({MarchTo(node, strangerId, {250, 7}, "")});
    Send({Deletion({250, 7})});
    EXPECT_TRUE(MarchExtension::HasLoot(*myMarch));
    Send({Deletion({220, 7})});
    EXPECT_TRUE(Store().userMarchRewards.IsEmpty());
}

} // namespace
} // namespace Pellory
