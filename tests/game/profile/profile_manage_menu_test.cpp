/*
 * Walks the menu about another user through friendship, crew invitations and blocking. Open
 * presents it above a parent dialog and answers its first request; taps then send calls, and the
 * tests reply with server records that change which buttons show. The two spies count the menu's
 * onBlock and onDismiss callbacks.
 */
#include "game/core/records/user.h"
#include "game/profile/ui/profile_manage_menu_child_populator.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

// The JSON replies below spell this id out, so they must change together with it.
constexpr int willow = 900002;

/// Opens the menu about Willow above another dialog.
class ProfileManageMenuTest : public WithInterface<SocialTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        ReceiveConfig(R"({"group_invite_enabled": true, "unfolding_overrides": {"GIFTING": 0}})");
        profile = Present({"Social/TimerHelpDialog", "dialog"});
    }

    void Open() {
        const auto user = New<User>();
        user->username = "Willow";
        ViewManager::Instance().PresentChildView(
            "Hud/ProfileManageMenu", *profile, {},
            ProfileManageMenuChildPopulator::BuildArgs(
                willow, user, {.onBlock = blocks.Observer(), .onDismiss = closings.Observer()}));
        player.WaitFor("Willow");
        TakeCall("game/user/get_other_user_packet/").Answer();
    }

    Handle<ViewController> profile;
    Spy blocks;
    Spy closings;
};

TEST_F(ProfileManageMenuTest, FriendshipIsOfferedAskedForAndWithdrawn) {
    Open();
    EXPECT_FALSE(player.Sees("Invite to Crew"));
    player.Tap("Add Friend");
    ExpectCall("game/relationship/add_relationship/", {{"other_user_id", willow}})
        .Answer(R"({"followed": {"900002": {"user_id": 900002, "is_followed": true}}})");
    player.WaitFor("You have sent a friend request!");
    // The button follows the record: a friendship followed from one side can be withdrawn, without
    // confirmation and in that direction alone.
    player.Tap("Withdraw Request");
    ExpectCall("game/relationship/break_relationship/", {{"other_user_id", willow}, {"bidirectional", false}}).Answer();

    // With both flags set the menu offers Unfriend instead, which asks first and breaks both
    // directions.
    Receive(R"({"followed": {"900002": {"user_id": 900002, "is_followed": true, "is_follower": true}}})");
    player.Tap("Unfriend");
    player.Tap("OK");
    ExpectCall("game/relationship/break_relationship/", {{"other_user_id", willow}, {"bidirectional", true}});
    // One dismissal for the whole test means that sending and withdrawing the request left the
    // menu open.
    EXPECT_EQ(closings.TakeCount(), 1);
}

TEST_F(ProfileManageMenuTest, OnlyThoseWhoMayAdmitInviteAndNobodyInvitesWhomTheyBlock) {
    Join(5, member);
    Open();
    EXPECT_FALSE(player.Sees("Invite to Crew"));
    // The role changes while the menu is open, and the button must appear without reopening it.
    Join(5, leader);
    player.Settle();
    player.Tap("Invite to Crew");
    ExpectCall("game/group/send_invite/", {{"group_id", 5}, {"to_user_id", willow}}).Refuse("Willow is busy");
    player.WaitFor("Willow is busy");
    // A refusal leaves the button in place for another try.
    player.Tap("Invite to Crew");
    TakeCall("game/group/send_invite/").Answer();
    player.WaitFor("You have sent a crew invite!");

    player.Tap("Block");
    player.Tap("Cancel");
    EXPECT_TRUE(player.Sees("Invite to Crew"));
    player.Tap("Block");
    // Cancel changed nothing. OK dismisses the menu before the server has answered either of the
    // two calls that follow.
    player.Tap("OK");
    EXPECT_EQ(closings.TakeCount(), 1);
    TakeCall("game/relationship/safe_break_relationship_bidirectional/");
    ExpectCall("game/message/v2/set_blocked_user/", {{"blocked_user_id", willow}, {"blocked", true}})
        .Answer(R"({"blocked_users": {"900002": {"user_id": 900002}}})");
    EXPECT_EQ(blocks.TakeCount(), 1);

    Open();
    EXPECT_FALSE(player.Sees("Invite to Crew"));
    EXPECT_TRUE(player.Sees("Unblock"));
    player.SaveScreenshot("profile_manage_menu_blocked");
    player.Tap("Unblock");
    player.Tap("OK");
    // The null removes the blocked record, so the invitation is offered again at the next opening.
    ExpectCall("game/message/v2/set_blocked_user/", {{"blocked_user_id", willow}, {"blocked", false}})
        .Answer(R"({"blocked_users": {"900002": null}})");
    player.Settle();
    EXPECT_EQ(closings.TakeCount(), 1);
    Open();
    EXPECT_TRUE(player.Sees("Invite to Crew"));
    player.TapAt("Outside");
    player.Settle();
    EXPECT_EQ(closings.TakeCount(), 1);
}

} // namespace
} // namespace Pellory
