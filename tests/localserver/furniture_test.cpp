/*
 * Follows pieces of furniture through upgrades, sales and withdrawal from the tables, and checks
 * that refused calls leave them as they were. The tests make a player's calls through the helpers
 * and compare the answers with the saved state. Where a test needs a piece whose kind is withdrawn
 * or unknown, it edits the tables or the state directly. A call repeated under the same
 * idempotency key is answered like the first, without being charged or paid again.
 */
#include "localserver/common/attributes.h"
#include "localserver/core/world.h"
#include "localserver/equipment/furniture.h"
#include "runtime/format.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

// The sofa goes through the "land" routes and the bed through the "hero" ones. The wrong route is
// refused, even for a piece the player owns.
constexpr int sofa = 1;
constexpr int bed = 6;

class LocalServerFurniture : public LocalServerGame {
protected:
    Value Call(const char* name, const DictionaryRef& parameters) {
        return Post("equipment/" + std::string(name), parameters);
    }
    /// Improves a piece by one level of a track. Each call has a new idempotency key, unless `key` is given.
    Value Upgrade(int id, const char* track, int target, const char* type = "land", std::string key = {}) {
        // Without a new key, a second upgrade in the same test would only get the answer of the
        // first. The counter gives "1", "2" and so on, which can't clash with a word such as
        // "one".
        if (key.empty())
            key = ToText(++keys);
        // The text that Format returns lives until the end of this statement, so the pointer stays
        // valid throughout the call.
        return Call(Format("{0}/apply_xp_and_upgrade_progression_level", type).c_str(),
                    {{"user_equipment_instance_id", id},
                     {"progression_type", track},
                     {"resource_type", 0},
                     {"amount", 0},
                     {"expected_target_xp", 0},
                     {"expected_target_level", target},
                     {"idempotency_key", key}});
    }
    Value SellMany(const ListRef& ids, const char* key) {
        return Call("land/sell_many", {{"user_equipment_instance_ids", ids}, {"idempotency_key", key}});
    }
    int Coins() { return server.Saved("resources.1.amount").As<int>(); }

private:
    int keys = 0;
};

TEST_F(LocalServerFurniture, APieceRisesThroughItsTracksAndLeavesARoomThatIsTooSimple) {
    Upgrade(sofa, "A", 2, "land", "one");
    const Value again = Upgrade(sofa, "A", 2, "land", "one");
    EXPECT_EQ(again.Get("user_equipment_instances").Get("1").Get("a_progression"), 2);
    EXPECT_EQ(again.Get("resources").Get("1").Get("amount"), 2000 - 80);
    Upgrade(sofa, "A", 3);
    // Track A stops at level 3 until track B has risen to 2, which is why the same call succeeds
    // further down.
    EXPECT_THAT(Upgrade(sofa, "A", 4).ToString(), HasSubstr("tier first"));
    Upgrade(sofa, "B", 2);
    EXPECT_EQ(Coins(), 2000 - 80 - 120 - 200);
    EXPECT_EQ(server.Saved("user_items.701.count"), 0);
    EXPECT_EQ(server.Saved("user_equipment_instances.1.style_id_override"), "sagging_sofa2") << "it sags no more";
    EXPECT_EQ(server.Saved("user_equipment_instances.1.attached_slot_id"), "living_room_seat");

    // The upgrade itself goes through, but at level 4 the sofa no longer suits its room. The same
    // answer therefore shows it without a slot.
    const Value pieces = Upgrade(sofa, "A", 4).Get("user_equipment_instances");
    EXPECT_EQ(pieces.AsDictionary().Keys(), std::vector<std::string>{"1"});
    EXPECT_EQ(pieces.Get("1").Get("a_xp"), 600);
    EXPECT_TRUE(pieces.Get("1").Get("attached_slot_id").IsNull());
}

TEST_F(LocalServerFurniture, WhatIsSoldPaysOnceAndIsGone) {
    const Value sold = Call("hero/sell", {{"user_equipment_instance_id", bed}});
    EXPECT_TRUE(sold.Get("user_equipment_instances").AsDictionary().At("6").IsNull());
    EXPECT_EQ(sold.Get("collected_rewards").AsList()[0].Get("amount"), 30);

    // The higher levels make piece 2 worth 360 coins and an item 701, on top of the 30 coins for
    // the sofa.
    server.ChangePlayer(R"({"user_equipment_instances": {"2": {"a_progression": 6, "c_progression": 2}}})");
    // One unknown piece refuses the whole sale. Pieces 1 and 2 must still be there for the sale
    // under the next key.
    EXPECT_THAT(SellMany({1, 2, 99}, "bad").ToString(), HasSubstr("no longer have"));
    for (const char* time : {"first", "again"}) {
        const ListRef collected = SellMany({1, 2}, "good").Get("collected_rewards").AsList();
        EXPECT_EQ(collected[0].Get("amount"), 30 + 360) << time;
        EXPECT_EQ(collected[1].Get("reward_id"), 701) << time;
    }
    // The bed paid 30 and the pair 390, which makes 2420. Had the repeated sale paid as well, it
    // would be 2810.
    EXPECT_EQ(Coins(), 2000 + 30 + 390);
}

TEST_F(LocalServerFurniture, WhatHasBeenWithdrawnCountsForNothingAndCanStillBeRecycled) {
    const auto status = [&] {
        int sum = 0;
        server.WithState([&](State& state) { sum = AttributeGroupValue({state, player.userId}, "status"); });
        return sum;
    };
    const int statusBefore = status();
    // This refers to the row in the server's own table, so a change to it is seen by the calls
    // that follow. `const` protects only the reference, not the row.
    const DictionaryRef kind = World::RequireRow("equipment", 1001).AsDictionary();
    kind["active"] = false;
    const int statusAfter = status();
    const Value upgraded = Upgrade(sofa, "A", 2);
    // The sofa has to leave its slot first. Otherwise placing it could be refused because it is in
    // use, and not because its kind is withdrawn.
    Call("land/unequip", {{"user_equipment_instance_id", sofa}});
    const Value placed =
        Call("land/equip", {{"user_equipment_instance_id", sofa}, {"land_id", 1}, {"slot_id", "living_room_seat"}});
    const Value sold = Call("land/sell", {{"user_equipment_instance_id", sofa}});
    // The table outlives this test, so the row is restored before anything is judged. The
    // expectations below use only values that were kept.
    kind["active"] = true;

    EXPECT_LT(statusAfter, statusBefore);
    EXPECT_THAT(upgraded.ToString(), HasSubstr("any further"));
    EXPECT_THAT(placed.ToString(), HasSubstr("doesn't fit"));
    EXPECT_EQ(sold.Get("collected_rewards").AsList()[0].Get("amount"), 30);
}

TEST_F(LocalServerFurniture, WhatTheTablesHaveLostKeepsNobodyFromTheirHome) {
    // Leaves the player with a piece of an equipment that the tables don't know. Loading the home
    // has to cope with it and still answer with a game state.
    server.WithState(
        [&](State& state) { Player(state, player.userId).Row(piecesKey, sofa).AsDictionary()["equipment_id"] = 77; });
    const Value home = Post("auth/resume_connection/", {{"client_secret", server.ClientSecret()}});
    EXPECT_TRUE(home.Get("game_state").IsDictionary()) << home.ToString();
}

TEST_F(LocalServerFurniture, RefusesWhatCannotBeDoneAndChangesNothing) {
    server.ChangePlayer(R"({"resources": {"1": {"amount": 10}}})");
    // Has to be read before the array below, because filling the array already makes the calls.
    const Value before = server.Saved("user_equipment_instances");
    // With 10 coins the player can't pay the 80 for level 2. A wrong target level or track is
    // still refused for its own reason, so these checks come before the price.
    const std::pair<Value, const char*> cases[] = {
        {Upgrade(99, "A", 2), "no longer have"},
        {Upgrade(bed, "A", 2), "can't use this furniture"},
        {Upgrade(sofa, "A", 2), "don't have enough Coins"},
        {Upgrade(sofa, "A", 3), "has changed"},
        {Upgrade(sofa, "B", 2), "level first"},
        {Upgrade(sofa, "C", 2), "any further"},
        {Upgrade(sofa, "D", 2), "parameter progression_type"},
        {SellMany({1, 99}, "both"), "no longer have"},
        {Call("land/sell", {{"user_equipment_instance_id", -1}}), "no longer have"},
    };
    for (const auto& [answer, message] : cases)
        EXPECT_THAT(answer.ToString(), HasSubstr(message));
    EXPECT_EQ(server.Saved("user_equipment_instances"), before);
}

} // namespace
} // namespace LocalServer
