/*
 * Plays through the small profile popup and its comment wall as a player would, with the test in
 * the role of the server. A test opens the popup for a user id or a march, takes the calls that
 * this sends, and answers, refuses or drops them when it chooses. Until then a call stays pending,
 * so the checks between opening and answering see the popup while it loads. Taps, waits and checks
 * go through the player object and look at visible text. Messages that no call asked for arrive
 * through Receive and must change the open popup too.
 */
#include "game/profile/ui/profile_mini_populator.h"
#include "game/realm/records/march.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

constexpr int willow = 900002;
constexpr const char* packetCall = "game/user/get_other_user_packet/";
constexpr const char* wallCall = "game/message/get_user_comments/";

class ProfileMiniTest : public WithInterface<SocialTest> {
protected:
    void Open(int userId) { Present({"Hud/ProfileMiniPopup", "sub_dialog"}, ProfileMiniPopulator::BuildArgs(userId)); }

    // Leaves the player's own wall open in the mode for deleting. Opening the popup already sends
    // the wall call, so it can be answered before the tap on the wall. The answer holds a comment
    // with an author, one without and a null entry. Only the first two count, as the selection
    // test sees from its "Delete (2)".
    void OpenOwnWall() {
        Open(UserId());
        TakeCall(wallCall).Answer(R"({"comments": [
            {"id": 2, "user": {"user_id": 900002, "username": "Willow"}, "comment": "Second", "timestamp": 20},
            {"id": 1, "comment": "From nobody", "timestamp": 10}, null]})");
        player.Tap("Wall");
        player.Tap("Delete Comments");
    }

    // The answers and messages about the player's own profile spell this id out as 1, so they must
    // change along with it.
    int UserId() const { return 1; }
};

TEST_F(ProfileMiniTest, ButtonsThatNeedTheProfileWaitForIt) {
    Open(willow);
    EXPECT_FALSE(player.CanTap("Visit"));
    TakeCall(packetCall)
        .Answer(R"({"other_user": {"user": {"user_id": 900002, "username": "<b>Willow</b>", "townhall_level": 3,
                                            "power": 88}}})");
    // The name is awaited with its tags, because what a user typed must appear letter by letter
    // and not as bold text.
    player.WaitFor("<b>Willow</b>");
    EXPECT_TRUE(player.Sees("88"));
    EXPECT_TRUE(player.CanTap("Visit"));
    ExpectCall("game/message/get_status_message/", {{"other_user_id", willow}})
        .Answer(R"({"user_id": 900002, "message": "Up\r\nand\nabout"})");
    // A status takes one line: both the carriage return with line feed and the single line feed
    // turn into one space each.
    player.WaitFor("Up and about");
}

TEST_F(ProfileMiniTest, ATravellersCrewIsNamedAtOnce) {
    March march;
    march.ownerUserId = willow;
    march.ownerUsername = "Willow";
    march.ownerGroupName = "Night Owls";
    // No call is answered in this test, so both names can only come from the march.
    Present({"Hud/ProfileMiniPopup", "sub_dialog"}, ProfileMiniPopulator::BuildArgs(march));
    EXPECT_TRUE(player.Sees("Willow") && player.Sees("Night Owls"));
}

TEST_F(ProfileMiniTest, AWallShowsWhetherItIsEmptyOrFailedToLoad) {
    constexpr const char* nothing = "Nobody has written here yet.";
    Open(willow);
    player.Tap("Wall");
    // While the call is pending, an empty wall can't be told from a full one, so the text for an
    // empty wall must not show yet. The same holds after the refusal below, and only an answer
    // with an empty list brings it.
    EXPECT_FALSE(player.Sees(nothing));
    TakeCall(wallCall).Refuse("The wall is being painted");
    player.WaitFor("The wall is being painted");
    EXPECT_FALSE(player.Sees(nothing));
    player.Tap("Retry");
    TakeCall(wallCall).Answer(R"({"comments": []})");
    player.WaitFor(nothing);
}

TEST_F(ProfileMiniTest, AProfileCanBeClosedWhileItIsLoading) {
    Open(willow);
    // Both calls are kept unanswered past the closing of the popup. Their answers then arrive with
    // no view left to fill, and Settle gives the handlers time to run.
    const SentCall packet = TakeCall(packetCall), wall = TakeCall(wallCall);
    CloseAllViews();
    packet.Answer(R"({"other_user": {"user": {"user_id": 900002, "username": "Willow"}}})");
    wall.Answer(R"({"comments": [{"id": 1, "comment": "Hello!", "timestamp": 10}]})");
    player.Settle();
    EXPECT_FALSE(player.Sees("Willow"));
}

TEST_F(ProfileMiniTest, ANewNameLeavesTheRestOfTheOwnProfile) {
    Open(UserId());
    TakeCall(packetCall)
        .Answer(R"({"other_user": {"user": {"user_id": 1, "username": "Tester", "townhall_level": 77}}})");
    player.WaitFor("77");
    // This message holds only the id and the new name. The level of 77 from the earlier answer has
    // to survive it, so the fields are merged and the user isn't replaced.
    Receive(R"({"user": {"user_id": 1, "username": "Juniper"}})");
    player.WaitFor("Juniper");
    EXPECT_TRUE(player.Sees("77"));
}

TEST_F(ProfileMiniTest, AnUnknownPlayersProfileCanBeClosed) {
    Open(willow);
    TakeCall(packetCall).Refuse("This player doesn't exist.");
    player.WaitFor("This player doesn't exist.");
    player.Tap("Close");
    EXPECT_FALSE(player.SeesView("Hud/ProfileMiniPopup"));
}

TEST_F(ProfileMiniTest, CommentsAreThereUntilTheServerHasDeletedThem) {
    OpenOwnWall();
    player.Tap("All");
    EXPECT_TRUE(player.Sees("Delete (2)"));
    // The button works both ways: with everything chosen, a second tap clears the choice. The test
    // then chooses one comment alone, so the call below must carry id 2 and nothing else.
    player.Tap("All");
    EXPECT_TRUE(player.Sees("Delete (0)"));
    player.TapInCell("Second", "Choose");
    // The refusal comes first. The second round taps Delete without choosing again, so the
    // selection has to outlive a refused call.
    for (const bool isAllowed : {false, true}) {
        player.Tap("Delete");
        player.Tap("OK");
        SentCall call = ExpectCall("game/message/delete_user_comments/", {{"comment_id_list", 2}});
        EXPECT_TRUE(player.Sees("Second"));
        if (isAllowed) {
            // The list in the answer is empty, yet the comment without an author is still expected
            // at the end. The answer must therefore not be taken for the whole wall.
            call.Answer(R"({"comments": []})");
        } else {
            call.Refuse("Not now");
            player.WaitFor("Not now");
            player.Tap("Okay");
        }
        player.Settle();
        EXPECT_EQ(player.Sees("Second"), !isAllowed);
    }
    EXPECT_TRUE(player.Sees("From nobody"));
}

TEST_F(ProfileMiniTest, ARefusedCommentStaysInItsFieldAndNobodyWritesToWhomTheyBlock) {
    Open(willow);
    player.Tap("Wall");
    TakeCall(wallCall).Answer();
    player.Type("Message", "Hello!");
    player.Tap("Send");
    TakeCall("game/message/post_user_comment/").Refuse("Not so loud");
    player.WaitFor("Not so loud");
    player.Tap("Okay");
    // Nothing is typed between the attempts, so each further tap on Send relies on the text that
    // the failed call left in the field.
    player.Tap("Send");
    TakeCall("game/message/post_user_comment/").Drop();
    player.WaitFor("Okay");
    player.Tap("Okay");
    // The wall is asked for again around the dropped call. Its refusal is the second failure in a
    // row, and it must not open another dialog.
    TakeCall(wallCall).Refuse("Still too loud");
    player.Settle();
    EXPECT_FALSE(player.Sees("Okay")) << "to say once that it did not leave is enough";
    player.Tap("Send");
    TakeCall("game/message/post_user_comment/")
        .Answer(R"({"comments": [{"id": 3, "user": {"user_id": 1}, "comment": "Hello!"}]})");
    player.Settle();
    EXPECT_TRUE(player.Sees("Write something nice")) << "the field is empty";
    // This wall doesn't contain the new comment yet. The comment from the answer to the post must
    // stay next to the older one and not be overwritten.
    TakeCall(wallCall).Answer(R"({"comments": [{"id": 2, "comment": "Older"}]})");
    player.Settle();
    EXPECT_TRUE(player.Sees("Older") && player.Sees("Hello!"));
    // Collecting has to start before the tap, or the toast that it raises would be missed.
    StartToasts(ToastType::Generic);
    Receive(R"({"blocked_users": {"900002": {"user_id": 900002}}})");
    player.Type("Message", "Hello?");
    player.Tap("Send");
    EXPECT_THAT(TakeToasts(), ElementsAre("Unblock player to post!"));
}

} // namespace
} // namespace Pellory
