/*
 * Drives the blocking of another player through its confirmation dialog and checks which server
 * calls follow. Cancelling must send nothing, while confirming must also clear away gifts and the
 * relationship.
 */
#include "game/chat/ui/friends/block_api.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using BlockingTest = JourneyTest;

TEST_F(BlockingTest, ThePlayerIsAskedBeforeGiftsAreRejected) {
    ReceiveConfig(R"({"unfolding_overrides": {"GIFTING": 1}})");
    // The one listed gift comes from player 8, so blocking player 9 and player 8 leads to
    // different prompts.
    Receive(R"({"num_pending_gifts": 2, "pending_gifts": {"17": {"gift_id": 17, "user_id": 8}}})");

    BlockAPI::SetBlockedUser(9, true, {}, {}, false);
    player.WaitFor("Blocking will automatically reject outstanding gifts from that player, if there are any.");
    player.Tap("Cancel");
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());

    BlockAPI::SetBlockedUser(8, true, {}, {}, false);
    player.WaitFor("Block and Reject Gifts");
    player.Tap("Block and Reject Gifts");
    // A single confirmation causes all three calls.
    ExpectCall("game/gift/reject_all_from_user/", {{"from_user_id", 8}});
    ExpectCall("game/relationship/safe_break_relationship_bidirectional/", {{"other_user_id", 8}});
    ExpectCall("game/message/v2/set_blocked_user/", {{"blocked_user_id", 8}, {"blocked", true}});
}

} // namespace
} // namespace Pellory
