/*
 * Plays through two ways to move the player's home: to another city, chosen from a list that the
 * server sends, and to a free plot on the map. Each test opens a screen, then taps and waits as a
 * player would. The test itself takes the calls that the taps cause and answers or refuses them,
 * and it sends changed records in between, so it decides what the screen learns and when.
 */
#include "game/realm/ui/cities/teleport_use_populator.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

constexpr const char* shardsCall = "game/shard/get_transferable_shards/";
constexpr const char* transferCall = "game/shard/transfer_user/";
constexpr const char* spellCall = "game/world/apply_instant_spell";

/// The city has the player's home. `GiveItems` gives the player items, such as those that move the home.
class MovingTest : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        Send({Owned(playerId, {100, playerId}, {{"x", 5}, {"y", 5}})});
    }

    // The counter makes `last_modified` rise with each call, so that a later message doesn't look
    // older than an earlier one.
    void GiveItems(int item, int count) {
        Receive(Format(R"({{"user_items": {{"{0}": {{"counter_unit_id": {0}, "count": {1}, "last_modified": {2}}}}}}})",
                       item, count, ++changes));
    }

private:
    int changes = 0;
};

// One obstacle hides those behind it. So the test begins with several in place and clears them one
// at a time: the march, the lead of the crew, the building level, the wait and the missing ticket.
TEST_F(MovingTest, TheFirstThingThatKeepsThePlayerFromMovingIsExplained) {
    Send({MarchTo({101, 7}, playerId, {220, 1}, "")});
    Receive(R"({"group_info": {"group_id": 5, "role": 1}, "user_lands": {"1": {"land_id": 1, "building_level": 4}}})");
    // The last transfer was 80 seconds ago. The rest of the wait has to begin with 01: below and
    // be over after the 101 seconds that the test lets pass.
    Receive({{"user", DictionaryRef{{"user_id", playerId}, {"last_shard_transfer", Now() - 80}}}});
    const auto screen = Present({"Realm/ViewCitiesDialog", "sub_dialog"})->GetComponent<ViewWidgetPopulator>();
    EXPECT_EQ(screen->GetData().At("is_loading"), true);
    const SentCall call = TakeCall(shardsCall);
    // The null entry must not keep the others from being shown, and the name with markup and a
    // placeholder must appear as it is.
    call.Answer(R"({"shards": [null, {"id": 9, "name": "<b>Fern{0}side", "maximum_transfer_townhall_level": 3},
                               {"id": 1, "name": "Pellory"}]})");
    player.WaitFor("<b>Fern{0}side");
    EXPECT_TRUE(player.Sees("You live here"));
    EXPECT_EQ(screen->GetData().At("is_loading"), false);

    const auto expectObstacle = [&](const char* title, const char* answer) {
        player.Tap("Move");
        player.WaitFor(title);
        player.Tap(answer);
    };
    expectObstacle("Razezes Are Out", "Okay");
    player.WaitForView("Realm/MarchOverlay");
    player.PressBack();
    Send({Deletion({220, 1}, 2)});
    expectObstacle("You Lead a Crew", "Cancel");
    Receive(R"({"group_info": {"group_id": 5, "role": 3}})");
    expectObstacle("Over the Limit", "Okay");
    // Level 3 equals the city's maximum of 3 and is let in, while level 4 was over it.
    Receive(R"({"user_lands": {"1": {"land_id": 1, "building_level": 3}}})");
    player.Tap("Move");
    player.WaitFor("You Can't Move Yet");
    EXPECT_THAT(player.ShownTexts(), testing::Contains(testing::HasSubstr("You can move again in 01:")));
    player.Tap("Okay");
    RunSeconds(101);
    EXPECT_TRUE(player.Sees("Ready to move"));
    expectObstacle("No Ticket Yet", "Cancel");
    GiveItems(504, 1);

    player.Tap("Move");
    player.WaitFor("Your home and your Razezes come with you to <b>Fern{0}side. If you're in a Crew, you'll leave it.");
    player.Tap("Move");
    const SentCall transfer = ExpectCall(transferCall, {{"target_shard_id", 9}, {"counter_unit_id", 504}});
    // The transfer is still unanswered here, so another tap must not send a second one.
    player.TapAt("Move");
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(transferCall)));
    transfer.Refuse("This city is full. Choose another city.");
    player.WaitFor("This city is full. Choose another city.");
    player.PressBack();
    expectObstacle("Move to a New City?", "Move");
    TakeCall(transferCall).Answer();
    player.WaitFor("Welcome to Your New City!");
}

TEST_F(MovingTest, CitiesThatCannotBeListedLeaveTheScreenUsable) {
    Present({"Realm/ViewCitiesDialog", "sub_dialog"});
    EXPECT_TRUE(player.Sees("Spinner"));
    TakeCall(shardsCall).Refuse("The cities are asleep");
    player.WaitFor("The cities are asleep");
    EXPECT_FALSE(player.Sees("Spinner"));
    EXPECT_TRUE(player.Sees("Ready to move"));
}

TEST_F(MovingTest, AFreePlotTakesTheHomeOfWhoeverHasAVan) {
    int dismissals = 0;
    const auto open = [&] {
        Present({"Realm/EmptyPlotOverlay", "overlay"}, TeleportUsePopulator::BuildArgs(8, 9, [&] { ++dismissals; }));
    };
    open();
    EXPECT_FALSE(player.CanTap("Move Here"));
    player.Tap("About the Van");
    player.WaitForView("Inventory/RewardDetailPopup");
    player.PressBack();
    GiveItems(502, 1);
    player.Tap("Move Here");
    player.Tap("OK");
    // A refusal closes the overlay too and counts as a dismissal, so the count is 1 here and 2
    // after the move that succeeds.
    ExpectCall(spellCall, {{"spell_id", 502}, {"target_x", 8}, {"target_y", 9}})
        .Refuse("Your home can't move here. Choose an empty plot.");
    player.WaitFor("Your home can't move here. Choose an empty plot.");
    player.PressBack();
    player.Settle();
    EXPECT_FALSE(player.SeesView("Realm/EmptyPlotOverlay"));
    EXPECT_EQ(dismissals, 1);
    open();
    player.Tap("Move Here");
    player.Tap("OK");
    TakeCall(spellCall).Answer();
    player.Settle();
    EXPECT_EQ(dismissals, 2);

    open();
    // Another player's home now stands on (8, 9), the plot on offer, so the overlay has to close
    // without a tap.
    Send({Owned(9, {109, 9}, {{"x", 8}, {"y", 9}})});
    player.Settle();
    EXPECT_FALSE(player.SeesView("Realm/EmptyPlotOverlay")) << "somebody else has moved in";
}

} // namespace
} // namespace Pellory
