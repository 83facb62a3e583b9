/*
 * Checks how the store merges packets from the server: which records it takes or refuses, when it
 * forgets deletions, and what survives a pause or a new game state. Tests send records and
 * deletions, move the clock where time matters, and then read the store's collections, its indexes
 * and the changes it announced. The last test sends random streams of changes and compares the
 * indexes with ones that are worked out anew from the marches, activities, sites and occupied
 * tiles.
 */
#include "engine/frame/frame_loop.h"
#include "game/realm/model/realm_service.h"
#include "runtime/format.h"
#include "tests/game/realm/realm_fixture.h"

#include <random>
#include <set>

namespace Pellory {
namespace {

class RealmStoreTest : public RealmTest {};

TEST_F(RealmStoreTest, TakesWhatIsNotOlderAndAnnouncesEvenAnEqualRecord) {
    constexpr uint64_t high = 1ull << 63;
    const RealmKey key(220, 1);
    Spy spy(Store().marches);
    // The version decides first, and the timestamp only between equal versions. So version 4 is
    // refused although its timestamp of 200 is newer. The version 2^63 would be negative as a
    // signed number, so it is taken after 5 only if versions are compared as unsigned. The same
    // holds for the refusal of 2^63 - 1 after it.
    for (const auto [version, timestamp, isTaken] : {std::tuple<uint64_t, int, bool>{5, 100, true},
                                                     {5, 100, true},
                                                     {5, 99, false},
                                                     {4, 200, false},
                                                     {high, 1, true},
                                                     {high - 1, 500, false}}) {
        Send({Record(key, {{"row_version", version}, {"timestamp", timestamp}})});
        EXPECT_EQ(spy.TakeCount(), isTaken) << version << " at " << timestamp;
    }

    Receive(R"({"user_march_rewards": {"1": [{"amount": 3}]}})");
    ASSERT_TRUE(Store().userMarchRewards.Contains(1));
    // A null stands for a deletion. The key that can't be read and the site that was never there
    // must not keep the march from being deleted. The rewards of march 1 go together with it.
    Receive(R"({"world_state": {"marches": {"nonsense": null, "220_1": null}, "sites": {"101_4": null}}})");
    EXPECT_TRUE(Store().marches.IsEmpty());
    EXPECT_TRUE(Store().userMarchRewards.IsEmpty());
}

TEST_F(RealmStoreTest, RefusesADeletedSiteUntilTheDeletionIsForgotten) {
    ReceiveConfig(R"({"world_object_cache_expiry_period": 60})");
    const RealmKey key(101, 1);
    Send({Deletion(key, 7)});
    // After exactly 60 seconds the deletion still counts, so a record with the same version 7 is
    // refused. One second later it is forgotten, and the same record is taken.
    clock.AdvanceSeconds(60);
    RunFrames();
    Send({Record(key, {{"row_version", 7}})});
    EXPECT_FALSE(Store().sites.Contains(key));

    clock.AdvanceSeconds(1);
    RunFrames();
    Send({Record(key, {{"row_version", 7}})});
    EXPECT_TRUE(Store().sites.Contains(key));
}

TEST_F(RealmStoreTest, ASiteOutlivesTheLateDeletionOfTheOneThatStoodThereBefore) {
    Send({Record({101, 1})});
    // The new site takes the tile before the deletion of the old one is handled. The deletion must
    // clear the tile only if the deleted site still stands there.
    Send({Record({102, 2}), Deletion({101, 1})});
    EXPECT_EQ(RealmService::GetSiteAt(0, 0, 0)->objectId, 2);

    // Site 3 displaces site 2 on the tile, but site 2 stays in the store's sites. When site 3 is
    // deleted, the tile is therefore empty while site 2 still exists.
    Send({Record({101, 3})});
    Send({Deletion({101, 3})});
    EXPECT_FALSE(RealmService::GetSiteAt(0, 0, 0)) << "a site that was displaced does not come back";
    EXPECT_TRUE(Store().sites.Contains({102, 2}));
}

TEST_F(RealmStoreTest, ASiteWithANullComponentCanStillMove) {
    // Both components are null. The next record moves the site, so the store must compare or
    // replace the old components without reading through them.
    Send({Record({101, 1}, {{"components", ListRef{Value(), Value()}}})});
    Send({Record({101, 1}, {{"row_version", 2}, {"x", 3}})});
    EXPECT_FALSE(RealmService::GetSiteAt(0, 0));
    EXPECT_TRUE(RealmService::GetSiteAt(3, 0, 0));
}

TEST_F(RealmStoreTest, IgnoresSitesMeantForOthersAndFollowsThePlayersGroup) {
    const auto siteVisibleTo = [](int id, int type, int to) {
        return Owned(mateId, {101, id}, {{"visibility_type", type}, {"visibility_id", to}});
    };
    // Visibility type 1 names a player and type 2 a group. Sites 1 and 3 match the player and the
    // player's group, while sites 2 and 4 are not stored at all.
    Send({siteVisibleTo(1, 1, playerId), siteVisibleTo(2, 1, mateId), siteVisibleTo(3, 2, groupId),
          siteVisibleTo(4, 2, groupId + 1)});
    EXPECT_EQ(Ids(Store().clanSites.Values()), (IdList{1, 3}));

    // Without a group, the mate's sites are no longer those of the clan. They stay in the store as
    // ordinary sites.
    Receive(R"({"group_info": null})");
    EXPECT_TRUE(Store().clanSites.IsEmpty());
    EXPECT_EQ(Store().sites.Count(), 2);
}

TEST_F(RealmStoreTest, ACityKeepsTheStatusesThatAnUpdateLeavesOut) {
    Receive(R"({"user_city": {"site_object_id": 1,
                "user_city_statuses": {"1000": {"0": -1, "4": 50}, "1100": {"0": 60}, "1200": {"0": 70}}}})");
    // The second message holds a single entry, so 55 replaces 50 and the rest must survive. The -1
    // under status 1000 is still there and doesn't count as expired. A status that was never sent
    // reads as empty, not as null.
    Receive(R"({"user_city": {"site_object_id": 1, "user_city_statuses": {"1000": {"4": 55}}}})");
    const Ref<UserCity> city = Store().GetUserCity();
    EXPECT_FALSE(city->ShieldPreventionExpired());
    EXPECT_EQ(city->ShieldPreventionExpiryTimes().Get(4), 55);
    EXPECT_EQ(city->WonderLockoutExpiryTimes().Get(0), 70);
    EXPECT_TRUE(city->GetUserCityStatus(UserCityStatusType::DESPAWNING).IsEmpty());

    // A shield counts as expired shortly before its time: with two seconds left it is already
    // gone, and with three it still holds.
    for (const auto [left, isExpired] : {std::pair{2, true}, {3, false}}) {
        city->shieldExpiryTime = Now() + left;
        EXPECT_EQ(city->ShieldExpired(), isExpired);
    }
}

TEST_F(RealmStoreTest, APauseChangesNothingUntilTheStateAfterItWhichIsOneChange) {
    // Kept in a variable because the game state after the pause sends the same march again. March
    // 5 isn't in that state and has to go.
    const DictionaryRef returning = Owned(playerId, {220, 4});
    Send({Owned(playerId, {100, playerId}), Record({110, 2}), Record({113, 3}), returning, Owned(playerId, {220, 5}),
          Owned(playerId, {300, 6})});
    Spy pauses, resumptions, marchChanges(Store().marches);
    Store().OnPaused.Add(pauses.Observer());
    Store().OnResumed.Add(resumptions.Observer());

    FrameLoop::SetPaused(true);
    RunFrames();
    // The frame loop runs again, but the store still counts as paused. Its marches are untouched,
    // and nothing has been announced for them.
    FrameLoop::SetPaused(false);
    EXPECT_EQ(pauses.TakeCount(), 1);
    EXPECT_TRUE(Store().Paused());
    EXPECT_EQ(Store().userMarches.Count(), 2);
    EXPECT_EQ(marchChanges.TakeCount(), 0);

    // The state keeps march 4 and drops march 5, yet observers hear of a single change. Of the
    // sites, 113 is the one that goes.
    SendGameState({returning});
    EXPECT_EQ(marchChanges.TakeCount(), 1);
    EXPECT_EQ(Ids(Store().marches.Values()), IdList{4});
    EXPECT_EQ(Ids(Store().sites.Values()), (IdList{1, 2})) << "the player's city and the fixed wonders always stay";
    EXPECT_TRUE(Store().activities.IsEmpty());
    // A later packet must not announce the resumption again. The count of 1 comes from the game
    // state.
    Send({});
    EXPECT_EQ(resumptions.TakeCount(), 1);
}

TEST_F(RealmStoreTest, UnderTheCameraAGameStateClearsOurAffairsAndTheNextPollTheRest) {
    const RealmKey matesCity(100, mateId), boss(101, 3), node(102, 4);
    // Everything here concerns the player or a mate, as owner, as target or through a description.
    // The game state below repeats exactly these objects, so they must survive each step up to the
    // loop at the end.
    const std::vector<DictionaryRef> ours{
        Owned(mateId, matesCity),
        Record(boss),
        MarchTo(boss, mateId, {220, 10}, ",,,50,,,,,3",
                {{"level", 2}, {"source_site_object_type", 100}, {"source_site_object_id", mateId}}),
        MarchTo(matesCity, 3, {220, 11}, ",,,50,,301,,,12"),
        MarchTo({100, playerId}, strangerId, {220, 12}, ",,,,,,,,2"),
        MarchTo(matesCity, strangerId, {250, 13}, ",5"),
        Owned(mateId, {300, 50}, {{"level", 2}}),
        Owned(mateId, {301, 50}),
        Record({300, 51}, {{"description", "250,13,2,5"}})};
    Send(ours);
    // None of these objects are in the game state that follows. They show when the store drops
    // what a state leaves out.
    Send({Record(node), MarchTo(node, playerId, {220, 20}, ""), MarchTo(matesCity, 3, {220, 21}, ",,,99,,301,,,12"),
          MarchTo(matesCity, strangerId, {220, 22}, ",5,,,,,,,2"), Record({304, 60})});

    RecordingRealmScene scene;
    // The scene must report the range in view before the game state arrives, because the store
    // then leaves the other objects in place until a poll. The player's own march 20 goes at once.
    scene.pollRange = {35, 40, 12, 18};
    SendGameState(ours);
    EXPECT_EQ(Ids(Store().marches.Values()), (IdList{10, 11, 12, 13, 21, 22}));
    // A poll of segment 14 removes nothing here. The poll of segment 13 is the one that clears the
    // node and the marches 21 and 22.
    Send({}, 14);
    EXPECT_TRUE(Store().sites.Contains(node));

    Send({Record({102, 5})}, 13);
    EXPECT_EQ(Ids(Store().marches.Values()), (IdList{10, 11, 12, 13}));
    EXPECT_EQ(Ids(Store().activities.Values()), (IdList{50, 50, 51}));
    // The clearing happens once for each game state. A second empty poll of the same segment
    // therefore leaves node 5 alone.
    Send({}, 13);
    EXPECT_EQ(Ids(Store().sites.Values()), (IdList{2, 3, 5}));

    // Now the player sees no tile of the city, because the minimap covers it or another scene is shown. So a new game
    // state must immediately remove the objects that it doesn't contain.
    scene.pollRange = RealmRange::Invalid();
    for (const bool isOnMinimap : {true, false}) {
        scene.isRunning = isOnMinimap;
        Send({Record({102, 5}), Record({220, 6}), Record({304, 7})});
        // The state holds only the boss, so the node, the march and the activity sent just before
        // must go without waiting for a poll.
        SendGameState({Record(boss)});
        EXPECT_EQ(Ids(Store().sites.Values()), IdList{3});
        EXPECT_TRUE(Store().marches.IsEmpty() && Store().activities.IsEmpty());
    }
}

/// One line of text for each entry in the store's indexes. If a comparison of two `Facts` fails, the test prints the
/// lines.
using Facts = std::multiset<std::string>;

// The version is part of the text, so an index that still points to an older copy of an object
// gives a different fact.
void AddFact(Facts& facts, std::string_view where, const RealmObject& object) {
    facts.insert(Format("{0}: {1} v{2}", where, object.Key(), object.rowVersion));
}

template <class Objects>
void AddFacts(Facts& facts, std::string_view where, const Objects& objects) {
    for (const auto& [key, object] : objects)
        AddFact(facts, where, *object);
}

// Reads an index that maps a place to a group of objects. The place is part of each fact, so an
// object listed under the wrong place is noticed, while an empty group adds nothing.
template <class Index>
void AddIndexFacts(Facts& facts, std::string_view name, const Index& index) {
    for (const auto& [place, objects] : index)
        AddFacts(facts, Format("{0} {1}", name, place), *objects);
}

// Writes down what the indexes hold now. ExpectedIndexes must use the same words for the same
// entries, because the two results are compared as text. They are multisets, so an entry that is
// listed twice counts as a difference.
Facts ReadIndexes(const RealmStore& store) {
    Facts facts;
    AddFacts(facts, "mine", store.userMarches);
    AddFacts(facts, "mine", store.userSites);
    AddFacts(facts, "mine", store.userActivities);
    AddFacts(facts, "ours", store.clanSites);
    AddIndexFacts(facts, "from", store.marchesBySource);
    AddIndexFacts(facts, "to", store.marchesByDestination);
    AddIndexFacts(facts, "on", store.marchesInvolvingRealmCoordinate);
    AddIndexFacts(facts, "at", store.activitiesBySite);
    for (const auto& [scope, sites] : store.instancedSites)
        AddFacts(facts, "instanced", sites);
    // The range reaches far beyond the world, so a tile that was wrongly entered outside of it
    // would be found too.
    for (const RealmCoordinate tile : RealmService::GetCoordsInRange({-500, 500, -500, 500}))
        facts.insert(Format("tree {0}", tile));
    for (const auto& [tile, multiSite] : store.sitesByCoordinateMap) {
        // The facts "empty tile" and "stray" have no counterpart in ExpectedIndexes, so a single
        // one makes the comparison fail. A site is stray if the store holds another object under
        // its key, or if its own place differs from the one it is filed under.
        if (multiSite->sitesByZCoordinate.IsEmpty())
            facts.insert(Format("empty tile {0}", tile));
        for (const auto& [z, site] : multiSite->sitesByZCoordinate) {
            if (store.sites.Get(site->Key()) != site || site->Coordinate() != tile || site->z != z)
                facts.insert(Format("stray {0} {1}", tile, z));
        }
    }
    return facts;
}

// Works out the facts from the objects themselves, without reading the indexes by owner, by
// source, by destination or by site.
Facts ExpectedIndexes(const RealmStore& store, int playerId, int mateId) {
    Facts facts;
    for (const auto& [key, march] : store.marches) {
        if (march->ownerUserId == playerId && march->IsReusable())
            AddFact(facts, "mine", *march);
        AddFact(facts, Format("from {0}", *march->SourceSiteKey()), *march);
        AddFact(facts, Format("to {0}", *march->DestinationSiteKey()), *march);
        // The set joins equal values: a march from x = 2 to x = 2 is filed once, and one from 1 to
        // 3 twice. The y is 0 because the records in this test don't send one for either end.
        for (const int x : std::set{march->sourceX, march->destinationX})
            AddFact(facts, Format("on {0}", RealmCoordinate{x, 0}), *march);
    }
    for (const auto& [key, activity] : store.activities) {
        if (activity->ownerUserId == playerId)
            AddFact(facts, "mine", *activity);
        AddFact(facts, Format("at {0}", activity->SiteKey()), *activity);
    }
    for (const auto& [key, site] : store.sites) {
        if (site->ownerUserId == playerId || site->ownerUserId == mateId)
            AddFact(facts, site->ownerUserId == playerId ? "mine" : "ours", *site);
        if (site->z > 0)
            AddFact(facts, "instanced", *site);
    }
    // Reads the occupied tiles from this index, and not from the sites. A site still has its coordinates after another
    // site has replaced it on its tile.
    for (const auto& [tile, multiSite] : store.sitesByCoordinateMap) {
        // Sites also stand at x = -3 and x = 100, which are outside the world and must be missing
        // from the tree. The y values used, 0, 1 and 70, are all inside, so only x is checked.
        if (0 <= tile.x && tile.x < 100)
            facts.insert(Format("tree {0}", tile));
    }
    return facts;
}

TEST_F(RealmStoreTest, ShuffledAndRepeatedPacketsLeaveTheSameObjectsAndTrueIndexes) {
    constexpr int lastVersion = 4;
    struct Change {
        RealmKey key;
        int version;
        bool isDeletion;
        DictionaryRef record;
    };

    // There are only a few places, so that sites often displace each other. Some of the places are outside the world.
    // The object types 199 and 299 don't exist.
    std::mt19937 random(1);
    // The generator starts from a fixed seed, so the same build repeats the same rounds and a
    // failure can be reproduced.
    const auto pick = [&](std::vector<int> choices) { return choices[random() % choices.size()]; };
    const auto record = [&](RealmKey key, int version) {
        const std::vector owners{playerId, mateId, strangerId};
        // The hundreds of the type tell the kind: 220 and 299 are both marches, since the division
        // gives 2. A march takes its owner from its id and keeps it through all versions, while a
        // site or an activity may change hands.
        const bool isMarch = key.objectType / 100 == 2;
        // The values include hostile input on purpose: the long number in the second description
        // doesn't fit into 64 bits. Two of the three choices for z are 0, so that sites often meet
        // on the same level.
        return Owned(isMarch ? owners[key.objectId % 3] : pick(owners), key,
                     {{"row_version", version},
                      {"x", pick({-3, 0, 1, 2, 50, 99, 100})},
                      {"y", pick({0, 1, 70})},
                      {"z", pick({0, 0, 1'000'000})},
                      {"description", pick({0, 1}) ? "x,,y" : ",,,99999999999999999999,,{0},,,-,"},
                      {"source_x", pick({1, 2})},
                      {"destination_x", pick({2, 3})},
                      {"source_site_object_type", 101},
                      {"source_site_object_id", pick({1, 2})},
                      {"destination_site_object_type", 101},
                      {"destination_site_object_id", pick({2, 3})},
                      {"site_object_id", pick({1, 2})}});
    };

    for (int round = 0; round < 20; ++round) {
        // All changes that the server sends, in a random order, and some of them twice. A quarter of the objects are
        // deleted at their last version. Another quarter of the sites are deleted at version 2, and exist again at
        // version 3.
        std::vector<Change> stream;
        for (const auto [type, count] : {std::pair{101, 20}, {199, 4}, {220, 8}, {299, 2}, {304, 8}}) {
            for (int index = 0; index < count; ++index) {
                // Adding 100 for each round keeps the ids of different rounds apart. As 100 is a
                // multiple of 4, the id and the index have the same remainder by 4, and the
                // expected versions below rely on that.
                const RealmKey key(type, round * 100 + index);
                for (int version = 1; version <= lastVersion; ++version)
                    stream.push_back({key, version, false, record(key, version)});
                // Picks the version of the deletion, and 0 means that there is none. Site 5 is
                // deleted at version 2 because 5 % 4 = 1, march 5 isn't deleted, and march 8 is
                // deleted at version 4.
                if (const int version = index % 4 == 0 ? lastVersion : index % 4 == 1 && type < 200 ? 2 : 0)
                    stream.push_back({key, version, true, Deletion(key, version)});
            }
        }
        // Goes through a copy, because adding to the stream may move its elements while the loop
        // still reads them.
        for (const Change& change : std::vector(stream)) {
            if (random() % 3 == 0)
                stream.push_back(change);
        }
        std::ranges::shuffle(stream, random);

        // Maps each object to the version that the store must have in the end, or to 0 if it must be gone. The store
        // remembers which sites and activities were deleted, but not which marches. So a deleted march comes back if an
        // older version of it arrives later.
        Dictionary<RealmKey, int> expected;
        SendGameState({});
        for (auto change = stream.begin(); change != stream.end();) {
            std::vector<DictionaryRef> packet;
            // Fills a packet until a key would appear for the second time, and that change then
            // starts the next packet. The set of keys is empty at first, so each packet takes at
            // least one change.
            for (HashSet<RealmKey> keys; change != stream.end() && keys.Add(change->key); ++change) {
                packet.push_back(change->record);
                // For sites and activities the end result doesn't depend on the order. For marches
                // it does: version 4, then the deletion, then version 2 gives 4, 0 and finally 2.
                if (change->key.objectType / 100 != 2)
                    expected[change->key] = change->key.objectId % 4 == 0 ? 0 : lastVersion;
                else
                    expected[change->key] = change->isDeletion ? 0 : std::max(expected[change->key], change->version);
            }
            Send(packet);
            // The comparison also runs in the middle of the stream, so the indexes must be right
            // between packets and not just at the end.
            if (change == stream.end() || random() % 8 == 0)
                ASSERT_EQ(ReadIndexes(Store()), ExpectedIndexes(Store(), playerId, mateId)) << "round " << round;
        }

        for (const auto& [key, version] : expected) {
            // A key is in one of the three collections at most, and a missing object counts as 0.
            // The sum is therefore the version that the store holds, or 0 if the object is gone.
            const auto versionIn = [key](const auto& objects) {
                return objects.Contains(key) ? static_cast<int>(objects.At(key)->rowVersion) : 0;
            };
            ASSERT_EQ(versionIn(Store().sites) + versionIn(Store().marches) + versionIn(Store().activities), version)
                << key.ToString();
        }
    }
}

} // namespace
} // namespace Pellory
