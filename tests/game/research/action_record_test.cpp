/*
 * Checks how records of actions, kept for the player and for groups, decide a prerequisite and
 * when they are dropped. Records arrive as JSON, observers are counted with a spy, and a change of
 * group is announced to the store directly.
 */
#include "game/research/model/action_record_store.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using ActionRecordTest = GameTest;

TEST_F(ActionRecordTest, ThePlayersCountWinsOverTheGroups) {
    const auto set = FromJson<Ref<PrerequisiteSet>>(R"({"entity_action_records": {"ge": ["defeat_pve", 5]}})");
    Spy spy;
    PrerequisiteService::ObserveWithPrerequisiteSet(*set, spy.Observer());
    EXPECT_FALSE(set->AreMet());

    // The type "user" in lower case doesn't count as the player's record. Otherwise its 1 would
    // win, and the set would stay unmet. So the group's amount decides, which exceeds 32 bits.
    ReceiveGameState(R"({"entity_action_records": [{"entity_type": "GROUP", "action_id": 3, "amount": 5000000000},
                                                   {"entity_type": "user", "action_id": 3, "amount": 1}]})");
    EXPECT_EQ(spy.TakeCount(), 1);
    EXPECT_TRUE(set->AreMet());

    // Now the player has a record. Its 3 is less than 5, and the group's amount no longer helps.
    Receive(R"({"entity_action_records": [{"entity_type": "USER", "action_id": 3, "amount": 3}]})");
    EXPECT_EQ(spy.TakeCount(), 1);
    EXPECT_FALSE(set->AreMet());

    Receive(R"({"entity_action_records": null})");
    EXPECT_EQ(spy.TakeCount(), 0);
}

TEST_F(ActionRecordTest, OnlyTheActiveGroupsRecordsOutlastAChangeOfGroup) {
    ActionRecordStore& store = ActionRecordStore::Instance();
    Receive(R"({"entity_action_records": [{"entity_type": "GROUP", "entity_id": 5, "action_id": 1},
                                          {"entity_type": "GROUP", "entity_id": 6, "action_id": 2}]})");
    // The keys are action ids, so the 2 that remains is the record of group 6.
    store.OnGroupChange(6);
    EXPECT_EQ(store.groupActionRecords.Keys(), std::vector{2});
    store.OnGroupChange(std::nullopt);
    EXPECT_TRUE(store.groupActionRecords.IsEmpty());
}

} // namespace
} // namespace Pellory
