/*
 * Checks how an adapter tells the rooms of a home about changes to furniture and land, for the
 * player's own home and for a neighbour's. The owner's adapter is fed by answers passed to
 * Receive, while the neighbour's reads a HomeSite built from profile JSON and the answer to a
 * scouting call. A RoomSpy registers for one room before the data arrives, and the tests check how
 * many calls it got.
 */
#include "game/core/records/other_user.h"
#include "game/home/model/home_site.h"
#include "game/home/model/home_store_adapter.h"
#include "game/home/records/user_land_state.h"
#include "runtime/fields.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::Contains;
using testing::HasSubstr;

struct RoomSpy {
    RoomSpy(HomeStoreAdapter& adapter, int roomId) {
        adapter.Register(roomId, equipment.Observer<const EquippedSlots&, const EquippedSlots&>(),
                         land.Observer<const Ref<UserLandState>&, const Ref<UserLandState>&>());
    }

    // The furniture count comes first, the land count second. Taking a count also sets it back to
    // zero, so each check sees only the calls since the one before.
    std::pair<int, int> TakeCounts() { return {equipment.TakeCount(), land.TakeCount()}; }

    Spy equipment;
    Spy land;
};

constexpr const char* scoutPath = "game/equipment/scout/scout_equipped_equipment";

Ref<HomeSite> Visit(std::string_view profile) {
    return New<HomeSite>(FromJson<Ref<OtherUser>>(profile));
}

using HomeStoreAdapterTest = GameTest;

TEST_F(HomeStoreAdapterTest, TheOwnersRoomsHearTheirOwnChangesUntilTheyAreReset) {
    const auto adapter = New<HomeStoreOwnerAdapter>();
    RoomSpy livingRoom(*adapter, 1), kitchen(*adapter, 2);
    Spy constructions;
    adapter->OnUserLandConstructionUpdated.Add(constructions.Observer());

    Receive(R"({"user_lands": {"1": {"land_id": 1, "state": 600, "building_id": 1, "building_level": 2}},
        "constructions": {"2": {"land_id": 2}},
        "user_equipment_instances": {"5": {"instance_id": 5, "equipment_id": 1001, "a_progression": 1, "c_progression": 1,
            "attached_entity_type": 2, "attached_entity_id": 1, "attached_slot_id": "living_room_seat"}}})");
    EXPECT_EQ(livingRoom.TakeCounts(), std::pair(1, 1));
    EXPECT_EQ(kitchen.TakeCounts(), std::pair(0, 0));
    EXPECT_EQ(constructions.TakeCount(), 1);
    EXPECT_EQ(adapter->GetRoomLevel(1), 2);
    EXPECT_EQ(adapter->GetEquipmentInstance(1, "living_room_seat")->instanceId, 5);

    adapter->Reset(1);
    Receive(
        R"({"user_lands": {"1": null}, "user_equipment_instances": {"5": null, "6": {"instance_id": 6, "equipment_id": 1001}}})");
    EXPECT_EQ(livingRoom.TakeCounts(), std::pair(0, 0));
    EXPECT_EQ(kitchen.TakeCounts(), std::pair(1, 0));

    // Resetting the last registered room also empties the adapter's construction event, although
    // the spy there was added by the test itself. Whoever still needs that event has to add an
    // observer again.
    adapter->Reset(2);
    EXPECT_TRUE(adapter->OnUserLandConstructionUpdated.IsEmpty());
}

TEST_F(HomeStoreAdapterTest, ANeighboursFurnitureArrivesOnceWheneverItLoads) {
    const Ref<HomeSite> site =
        Visit(R"({"user": {"user_id": 9}, "user_leaderboard_info": {"score": 12345, "rank": 0}})");
    const auto early = New<HomeStoreNeighbourAdapter>(site), late = New<HomeStoreNeighbourAdapter>(site);
    RoomSpy earlyRoom(*early, 1), lateRoom(*late, 1);
    early->Initialize();
    ExpectCall(scoutPath, {{"target_user_id", 9}})
        .Answer(R"({"2": {"1": {"living_room_seat": {"equipment_id": 1002}, "empty": null}}, "server_time": 1,
            "user": {"user_id": 1, "username": "Tester"}, "bank_account": {"points": 5, "version": 2},
            "user_items": {"101": {"count": 3}},
            "user_equipment_instances": {"5": {"instance_id": 5, "equipment_id": 1001}}})");
    // This adapter starts after the answer has come in and no second one is given, so it must be
    // served from what the shared site already holds.
    late->Initialize();

    EXPECT_EQ(earlyRoom.TakeCounts(), std::pair(1, 0));
    EXPECT_EQ(lateRoom.TakeCounts(), std::pair(1, 0));
    // The answer lists the seat under 1 and the lookup asks for room 4, yet the piece is found.
    // Its id 1002 differs from the player's own 1001 in the same answer, so a mix-up would show.
    EXPECT_EQ(late->GetEquipmentInstance(4, "living_room_seat")->equipmentId, 1002);
    EXPECT_EQ(late->GetScore(), "12,345");
    EXPECT_EQ(late->GetRank(), "");
    EXPECT_EQ(late->GetHomeLevel(), 1);
}

TEST_F(HomeStoreAdapterTest, AFailedVisitLeavesTheRoomsEmpty) {
    const auto adapter = New<HomeStoreNeighbourAdapter>(Visit(R"({"user": {"user_id": 9}})"));
    // The scouting call is already waiting here though Initialize was never called, so creating
    // the site and the adapter is enough to send it.
    TakeCall(scoutPath).Refuse("No");
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("Equipment scouting is unavailable. Error: ")));
    EXPECT_FALSE(adapter->GetEquipmentInstance(1, "living_room_seat"));
    EXPECT_EQ(adapter->GetScore(), "");
}

} // namespace
} // namespace Pellory
