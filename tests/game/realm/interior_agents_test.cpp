/*
 * Checks who stands where inside a building, using a small scene written as XML and the manager
 * that fills it. The sites are in the store before the manager starts, and it then follows each
 * later message by giving out places, spawning characters or sending them away. Leaving takes
 * time, so a test reads the places at once but runs some seconds before it expects a character to
 * be gone or in position. Places are read as indices, while positions are points in the scene that
 * exist only for marches with a character inside.
 */
#include "engine/assets/assets.h"
#include "engine/frame/frame_loop.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/scene/interior/multi_site_interior_march_agent.h"
#include "game/realm/scene/interior/multi_site_interior_pve_agent.h"
#include "tests/game/realm/realm_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

constexpr RealmCoordinate tile{5, 5};
const RealmKey lobby(104, 1), rival(101, 2);

/// In these tests, the city has a building with a lobby on the ground floor and a rival on the first floor.
class InteriorAgentsTest : public RealmTest {
protected:
    void SetUp() override {
        // Three heroes can stand in the lobby.
        WriteData("views/small_interior.xml", R"(
            <Node>
              <MultiSiteInteriorAgentManager spawnTransform="@self" interiorCamera="@camera"
                                             playerMarchTemplate="@visitor" pveTemplate="@rival">
                <slotLocationConfig entrance="9 0 0" pveEntrance="9 0 0" lobbyDisappear="-9 0 0" extraLobbyPositions="2 0 0">
                  <slotLocations>
                    <Floor slotId="0" primary="0 0 0" secondary="1 0 0"/>
                    <Floor slotId="1" primary="0 0 10" secondary="1 0 10"/>
                  </slotLocations>
                </slotLocationConfig>
              </MultiSiteInteriorAgentManager>
              <Node id="camera"><Camera/></Node>
              <Node active="false">
                <Node id="visitor">
                  <PathFinder/><PathMover/><InteriorCharacterAgent/>
                  <MultiSiteInteriorMarchAgent agent="@self" canvasTransform="@plate" uiCanvasGroup="@plate" canvas="@plate"/>
                  <Node id="plate"><Canvas renderMode="world"/><CanvasGroup/></Node>
                </Node>
                <Node id="rival">
                  <PathFinder/><PathMover/><InteriorCharacterAgent/><MultiSiteInteriorPveAgent agent="@self"/>
                </Node>
              </Node>
            </Node>)");
        RealmTest::SetUp();
        Send({SiteOn(0, lobby), SiteOn(1, rival)});
        manager = Assets::Instantiate("SmallInterior")->GetComponent<MultiSiteInteriorAgentManager>();
    }

    // The manager stops before its node is destroyed. The frames after that let any leftover work
    // finish while the realm fixture is still there.
    void TearDown() override {
        manager->Stop();
        manager->Node().Destroy();
        RunFrames();
        RealmTest::TearDown();
    }

    static DictionaryRef SiteOn(int z, RealmKey key) {
        return Record(key, {{"x", tile.x}, {"y", tile.y}, {"z", z}, {"level", 1}});
    }

    /// Returns a march that waits in the lobby. If `opponent` isn't empty, it is the id of the march that this one has
    /// come to fight.
    static DictionaryRef Visitor(int64_t id, int ownerId, int secondsSinceArrival, const std::string& opponent = "") {
        // The opponent's id goes into the last field of the description, and an empty one leaves
        // that field blank. The stationing members matter as much as the past arrival, as they tie
        // the march to the lobby.
        return MarchTo(lobby, ownerId, {220, id}, ",,,,,,104,,5," + opponent,
                       {{"destination_x", tile.x},
                        {"destination_y", tile.y},
                        {"destination_time", Now() - secondsSinceArrival},
                        {"arrival_time", Now() - secondsSinceArrival},
                        {"stationing_model_type", 1},
                        {"stationing_object_type", lobby.objectType},
                        {"stationing_object_id", lobby.objectId}});
    }

    /// Returns the ids of the marches that have a place in the lobby, each with the index of its place.
    std::vector<std::pair<int64_t, int>> LobbyPlaces() const {
        // The pairs come in the order of the manager's map, which says nothing about arrival, so
        // tests compare them in any order.
        std::vector<std::pair<int64_t, int>> places;
        for (const auto& [key, place] : manager->LobbySlotsByMarchKey())
            places.emplace_back(key.objectId, place);
        return places;
    }

    // Looks only at direct children, which is where characters are spawned. The template lies
    // deeper and isn't counted. A rival on its way out still is, until its node is gone.
    std::vector<RealmKey> ShownRivals() const {
        std::vector<RealmKey> rivals;
        for (const Ref<SceneNode>& node : manager->Node().Children()) {
            if (const auto agent = node->GetComponent<MultiSiteInteriorPveAgent>())
                rivals.push_back(*agent->SiteKey());
        }
        return rivals;
    }

    Handle<MultiSiteInteriorAgentManager> manager;
};

TEST_F(InteriorAgentsTest, ThePlayersOwnAndTheFirstToComeKeepThePlacesAtTheLobby) {
    // Four visitors want three places. The player's own march gets place 0 although it came last.
    // Marches 1 and 2 follow with 50 and 40 seconds of waiting, and march 4 with 30 stays hidden.
    Send(
        {Visitor(1, strangerId, 50), Visitor(2, strangerId, 40), Visitor(3, playerId, 10), Visitor(4, strangerId, 30)});
    manager->StartUp(RealmService::GetSiteAt(tile));
    EXPECT_THAT(LobbyPlaces(), UnorderedElementsAre(Pair(3, 0), Pair(1, 1), Pair(2, 2)));
    EXPECT_TRUE(manager->HasHiddenOtherPlayerRazezes());
    EXPECT_FALSE(manager->HasHiddenPlayerRazezes());
    EXPECT_FALSE(manager->GetWorldPositionOfMarch({220, 4}));

    // March 4 takes the freed place 1, while the other two stay where they are. Moving everyone up
    // would make characters walk about each time somebody leaves.
    Send({Deletion({220, 1})});
    EXPECT_THAT(LobbyPlaces(), UnorderedElementsAre(Pair(3, 0), Pair(2, 2), Pair(4, 1)));
    EXPECT_FALSE(manager->HasHiddenOtherPlayerRazezes());
    RunSeconds(1);
    EXPECT_EQ(manager->GetWorldPositionOfMarch({220, 4}), Vector3(1, 0, 0));
}

TEST_F(InteriorAgentsTest, AFightAtTheLobbyTakesItsFirstTwoPlaces) {
    // March 3 has come to fight march 2, but march 2 doesn't name it in return. The one challenged
    // stands at place 1 and place 0 stays free, so even the player's own march has to take place
    // 2.
    Send({Visitor(1, playerId, 50), Visitor(2, strangerId, 40), Visitor(3, strangerId, 30, "2")});
    manager->StartUp(RealmService::GetSiteAt(tile));
    EXPECT_THAT(LobbyPlaces(), UnorderedElementsAre(Pair(2, 1), Pair(1, 2))) << "nobody steps into a challenge";
    // Now marches 3 and 4 name each other, so both get a place and together fill 0 and 1. March 1
    // keeps place 2.
    Send({Deletion({220, 2}), Visitor(4, strangerId, 40, "3"), Visitor(3, strangerId, 30, "4")});
    EXPECT_THAT(LobbyPlaces(), UnorderedElementsAre(Pair(4, 0), Pair(3, 1), Pair(1, 2)));
}

TEST_F(InteriorAgentsTest, ACharacterMakesWayForTheNextRivalOnItsFloor) {
    manager->StartUp(RealmService::GetSiteAt(tile));
    EXPECT_THAT(ShownRivals(), ElementsAre(rival));
    const RealmKey next(101, 3);
    // The new rival and the deletion of the old one arrive together, so for a while the floor has
    // both: one walks out as the other comes in. Eight seconds are enough for the way out.
    Send({SiteOn(1, next), Deletion(rival)});
    EXPECT_THAT(ShownRivals(), UnorderedElementsAre(rival, next)) << "the first is on its way out";
    RunSeconds(8);
    EXPECT_THAT(ShownRivals(), ElementsAre(next));

    // With the lobby gone too, no site is left at the tile. The last rival must still leave and
    // not stay behind.
    Send({Deletion(next), Deletion(lobby)});
    RunSeconds(8);
    EXPECT_THAT(ShownRivals(), IsEmpty()) << "the building has gone";
}

TEST_F(InteriorAgentsTest, WhoLeftDuringAPauseIsNotThereAfterIt) {
    Send({Visitor(1, playerId, 50), Visitor(2, strangerId, 40)});
    RecordingRealmScene scene;
    scene.isRunning = false;
    scene.interior = RealmService::GetSiteAt(tile);
    manager->StartUp(scene.interior);
    FrameLoop::SetPaused(true);
    RunFrames();
    FrameLoop::SetPaused(false);
    // This message leaves out visitor 2, but it speaks only for the player's own marches. Taking
    // it for the whole city would send the visitor away too early.
    SendGameState({Visitor(1, playerId, 50)});
    EXPECT_TRUE(manager->GetWorldPositionOfMarch({220, 2})) << "the player's own come before the rest of the city";
    EXPECT_THAT(ShownRivals(), ElementsAre(rival));

    // The city's own list leaves visitor 2 out as well, and this time that means it has gone. The
    // rival is listed again and must not appear twice.
    Send({SiteOn(0, lobby), SiteOn(1, rival), Visitor(1, playerId, 50)}, /*segment=*/0);
    EXPECT_TRUE(manager->GetWorldPositionOfMarch({220, 1}));
    EXPECT_FALSE(manager->GetWorldPositionOfMarch({220, 2}));
    EXPECT_THAT(ShownRivals(), ElementsAre(rival));
}

TEST_F(InteriorAgentsTest, WhoeverIsOnTheWayOutOpensNothing) {
    Send({Visitor(1, strangerId, 50)});
    manager->StartUp(RealmService::GetSiteAt(tile));
    Send({Deletion({220, 1})});
    // The march has left the store, but its character is still walking out and can be tapped. The
    // tap has to cope without the record. Nothing is checked afterwards, so the test passes if the
    // call returns normally.
    manager->GetComponentInChildren<MultiSiteInteriorMarchAgent>()->OnTap();
}

TEST_F(InteriorAgentsTest, WalksInAndOutWithTheMarch) {
    manager->StartUp(RealmService::GetSiteAt(tile));
    // The walk has four moments: departure now, leaving the source after 2 seconds, reaching the
    // destination after 5 and arriving after 9. Swapping the two x values makes it the way back.
    const auto walking = [](int from, int to, int version) {
        return MarchTo(rival, playerId, {220, 1}, ",1,,,,,101,,1,",
                       {{"source_x", from},
                        {"source_y", tile.y},
                        {"destination_x", to},
                        {"destination_y", tile.y},
                        {"destination_z", 1},
                        {"departure_time", Now()},
                        {"source_time", Now() + 2},
                        {"destination_time", Now() + 5},
                        {"arrival_time", Now() + 9},
                        {"row_version", version}});
    };
    Send({walking(1, tile.x, 1)});
    // The march is still outside, so it has no position in the building yet.
    EXPECT_FALSE(manager->GetWorldPositionOfMarch({220, 1}));
    // At 5.1 seconds it has just reached the building and stands near the entrance at x 9. Four
    // more seconds take it past the arrival at 9, to the second position on the first floor.
    RunSeconds(5.1);
    EXPECT_NEAR(manager->GetWorldPositionOfMarch({220, 1}).value().x, 9, 0.5);
    RunSeconds(4);
    EXPECT_EQ(manager->GetWorldPositionOfMarch({220, 1}), Vector3(1, 0, 10));

    // On the way back the character is inside until the march leaves its source after 2 seconds.
    // It is therefore still found right after the message, and gone at 2.2 seconds.
    Send({walking(tile.x, 1, 2)});
    EXPECT_TRUE(manager->GetWorldPositionOfMarch({220, 1}));
    RunSeconds(2.2);
    EXPECT_FALSE(manager->GetWorldPositionOfMarch({220, 1}));
}

} // namespace
} // namespace Pellory
