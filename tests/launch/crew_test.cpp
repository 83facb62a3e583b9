/*
 * Takes the player through life in a crew, first as a member who joins, switches, is removed and
 * is invited, then as a leader who founds a crew, runs it, hands it over and disbands another. The
 * player's side goes through the interface, while neighbours act by requests performed on the
 * server in their name. The client must pick up what they do by itself, so most such steps are
 * followed by a wait on a view or on the client's group store. Each test is one long story, in
 * which later steps rely on the membership and the open views left by earlier ones.
 */
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

// User ids of neighbours, in whose name the tests perform requests. The player has the id 1.
constexpr int hazel = 900001, willow = 900002, rowan = 900003, poppy = 900004, basil = 900005, bramble = 900011;

class CrewLaunch : public LaunchTest {
protected:
    // The caller names the view to expect, because the same button can lead to different ones.
    // Settling at the end keeps later taps from landing during a transition.
    void OpenCrew(std::string_view view) {
        player.Tap("Menu");
        player.Tap("Crew");
        player.WaitForView(view);
        player.Settle();
    }

    /// Taps a button at the top of the screen as soon as no toast covers it.
    void TapInHeader(const char* button) {
        Await([&] { return player.CanTap(button); });
        player.Tap(button);
    }

    // Goes through the header, so it also waits until no toast covers the menu's button.
    void TapInMenu(const char* button) {
        TapInHeader("Crew Menu");
        player.WaitFor(button);
        player.Tap(button);
    }

    /// Taps the button of a confirmation popup.
    void Confirm(const char* button) {
        // Waits for the popup first and settles after the tap, so that the next step doesn't meet
        // a popup that is still closing.
        player.WaitFor(button);
        player.Tap(button);
        player.Settle();
    }

    // Waits for the text before saving, so the picture shows loaded content. The name gets a
    // prefix: "list" is saved as "crew_list".
    void SeeAndSave(const char* text, const std::string& screenshot) {
        AwaitText(text);
        player.Settle();
        player.SaveScreenshot("crew_" + screenshot);
    }
};

TEST_F(CrewLaunch, APlayerJoinsSwitchesIsAskedToLeaveAndInvitedElsewhere) {
    StartNewGame({.livingRoom = 2});
    OpenCrew("Social/GroupListDialog");
    SeeAndSave("Night Owls", "list");
    player.Tap("Search");
    player.Type("Crew Name", "leaf");
    player.PressEnter();
    SeeAndSave("Green Thumbs", "search");
    // The first request for members fails. The crew's description must still appear, and opening
    // the members afterwards must bring them in.
    server.Inject("game/group/get_members/", LocalServer::Fault::Refuse("Not now"));
    player.Tap("Green Thumbs");
    AwaitText("We read every application, between two waterings.");
    player.Tap("Members");
    AwaitText("Basil");
    player.PressBack();
    player.PressBack();
    player.Tap("Clear");
    player.WaitFor("Enter a Crew's name, or its tag (the letters on its flag).");
    player.PressBack();

    // Night Owls can be joined at once, whereas Green Thumbs, further down, takes applications
    // that a member has to accept.
    player.TapInCell("Night Owls", "Join");
    SeeAndSave("Hazel", "info");
    player.Tap("Members");
    SeeAndSave("Willow", "members");
    player.TapInCell("Leader", "About");
    SeeAndSave("Runs the Crew.", "rank");
    player.PressBack();
    player.PressBack();

    TapInMenu("Other Crews");
    player.WaitFor("Green Thumbs");
    player.Tap("Green Thumbs");
    player.WaitFor("Apply");
    player.Tap("Apply");
    // Applying elsewhere while in a crew needs a confirmation that names both crews.
    SeeAndSave("leave Night Owls and join Green Thumbs", "switch");
    Confirm("Switch Crew");
    SeeAndSave("You have requested to join Green Thumbs", "applied");
    // Counted before Basil accepts, so that the rise awaited below can only come from a request
    // made after this point, when the client has a new crew to show.
    const int standings = CountRequests("game/leaderboard/get_group_status_leaderboard/");
    server.Perform(basil, "game/group/accept_join/", {{"group_id", 2}, {"member_id", 1}});
    Await([&] { return player.CanTap("Crew Menu"); });
    Await([&] { return CountRequests("game/leaderboard/get_group_status_leaderboard/") > standings; });

    player.Tap("Members");
    AwaitText("Olive");
    const int requests = CountRequests("game/group/get_members/");
    // Removes the player while the list of members is open. Once the client's store has dropped
    // the crew, the list must stay readable, lose its buttons for locating crewmates, and not be
    // requested again.
    server.Perform(basil, "game/group/drop_member/", {{"group_id", 2}, {"member_id", 1}});
    Await([] { return !GroupStore::Instance().groupInfo.Val(); });
    Play(1);
    EXPECT_TRUE(player.Sees("Olive"));
    EXPECT_FALSE(player.Sees("Locate"));
    EXPECT_EQ(CountRequests("game/group/get_members/"), requests);
    player.PressBack();
    player.PressBack();

    server.Perform(hazel, "game/group/send_invite/", {{"group_id", 1}, {"to_user_id", 1}});
    Await([] { return GroupStore::Instance().groupInviteCount.Val() == 1; });
    TapInHeader("Invitations");
    SeeAndSave("from Hazel", "invitation");
    player.Tap("Night Owls");
    AwaitText("Up late, and glad of company.");
    player.PressBack();
    player.Tap("Decline");
    player.WaitFor("You don't have any invitations.");
    player.PressBack();
    // A declined invitation must not stand in the way of a second one from the same crew, which is
    // accepted this time.
    server.Perform(hazel, "game/group/send_invite/", {{"group_id", 1}, {"to_user_id", 1}});
    TapInHeader("Invitations");
    player.WaitFor("Join");
    player.Tap("Join");
    AwaitText("Up late, and glad of company. Come on in!");
    TapInMenu("Leave");
    Confirm("OK");
    Await([&] { return player.Sees("Create a Crew"); });
}

TEST_F(CrewLaunch, ALeaderFoundsACrewAdmitsPromotesKicksHandsOverAndDisbands) {
    StartNewGame({.livingRoom = 2});
    OpenCrew("Social/GroupListDialog");
    player.Tap("Create a Crew");
    player.Type("Crew Tag", "fox");
    // The name carries markup for bold text, which has to be shown as typed instead of being
    // applied. The tag is typed in small letters and must be saved in capitals.
    player.Type("Crew Name", "<b>Foxes</b> 🦊");
    player.Type("Crew Description", "We run at night.");
    player.Tap("Open");
    player.SaveScreenshot("crew_found");
    player.Tap("Create");
    SeeAndSave("<b>Foxes</b>", "founded");
    // The new crew's id is known only after the founding, and the neighbours need it below to ask
    // for admission. Reading it relies on the wait above, since the value is empty without a crew.
    const int id = *GroupStore::Instance().activeGroupId.Val();
    EXPECT_EQ(server.Saved("group_info.group_tag"), "FOX");

    TapInMenu("Edit");
    player.Type("Crew Description", "We run at night, and nap all day.");
    player.SaveScreenshot("crew_edit");
    player.Tap("Save");
    AwaitText("nap all day");

    TapInMenu("Invite Players");
    player.Tap("Search Players");
    player.Type("Player Name", "willow");
    player.PressEnter();
    player.WaitFor("Invite");
    player.Tap("Avatar");
    player.WaitFor("Talking to my tomatoes 🍅");
    player.PressBack();
    player.Tap("Invite");
    SeeAndSave("invitation has been sent", "invite");
    player.Tap("Sent Invitations");
    SeeAndSave("Ends in", "sent_invitations");
    player.Tap("Withdraw");
    AwaitText("Here you'll see players");
    player.PressBack();

    // Willow, Rowan and Poppy first leave crew 1, so that they are free to apply. Bramble applies
    // without such a step.
    for (const int member : {willow, rowan, poppy})
        server.Perform(member, "game/group/leave_group/", {{"group_id", 1}});
    for (const int applicant : {willow, rowan, poppy, bramble})
        server.Perform(applicant, "game/group/request_join/", {{"group_id", id}, {"include_status", true}});
    SeeAndSave("Somebody would like to join", "applied_to");
    TapInMenu("Join Requests");
    SeeAndSave("Poppy", "applications");
    // Waits for each name to vanish before the next tap. With the other three dealt with, only
    // Bramble's application remains, so the last "Accept" needs no cell to tell it apart.
    player.TapInCell("Poppy", "Accept");
    Await([&] { return !player.Sees("Poppy"); });
    player.TapInCell("Rowan", "Accept");
    Await([&] { return !player.Sees("Rowan"); });
    player.TapInCell("Willow", "Turn Down");
    Await([&] { return !player.Sees("Willow"); });
    player.Tap("Accept");
    AwaitText("Nobody is waiting to join");
    player.PressBack();

    player.Tap("Members");
    SeeAndSave("Poppy", "own_members");
    player.TapInCell("Bramble", "Change Rank");
    SeeAndSave("Organiser", "ranks");
    player.TapInCell("Organiser", "Choose");
    AwaitText("Bramble is now Organiser");
    player.PressBack();
    // Kicking is tried by both ways: Poppy from the list of members, Rowan from the view of ranks.
    player.TapInCell("Poppy", "Kick");
    Confirm("OK");
    Await([&] { return !player.Sees("Poppy"); });
    player.TapInCell("Rowan", "Change Rank");
    player.WaitFor("Ranks");
    player.Tap("Kick");
    Confirm("OK");
    Await([&] { return !player.Sees("Rowan"); });

    // Unlike the promotion to Organiser, handing over the lead asks for confirmation. Afterwards
    // the player is no longer Leader and can leave the crew to Bramble.
    player.TapInCell("Bramble", "Change Rank");
    player.WaitFor("Leader");
    player.TapInCell("Leader", "Choose");
    Confirm("OK");
    AwaitText("Bramble is now Leader");
    player.PressBack();
    SeeAndSave("Bramble", "handed_over");
    TapInMenu("Leave");
    Confirm("OK");

    server.ChangePlayer(R"({"bank_account": {"points": 90}})");
    player.WaitFor("Create a Crew");
    player.Tap("Create a Crew");
    player.Type("Crew Tag", "cat");
    player.Type("Crew Name", "Cats");
    player.Tap("Create");
    player.WaitFor("Cats");
    // The second crew has the player as its only member and is disbanded from its edit view, after
    // which the server must hold no crew for the player.
    TapInMenu("Edit");
    player.Tap("Disband");
    Confirm("OK");
    player.WaitFor("Create a Crew");
    EXPECT_TRUE(server.Saved("group_info").IsNull());
}

} // namespace
} // namespace Pellory
