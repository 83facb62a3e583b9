/*
 * Plays one long friendship story through the running game's friends dialog. The player's side
 * goes through taps and typing, while the neighbours act by `server.Perform` under their own user
 * ids. A wait after such a call therefore shows that a change on the server reaches the client.
 * The steps build on each other, so the number of friends at the end depends on each request
 * accepted or rejected before.
 */
#include "game/chat/model/relationship_store.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr int hazel = 900001, willow = 900002;

class FriendsLaunch : public LaunchTest {
protected:
    void OpenFriends() {
        player.Tap("Menu");
        player.Tap("Friends");
        player.WaitForView("Social/FriendsDialog");
    }

    void Befriend(int neighbour) {
        server.Perform(1, "game/relationship/add_relationship/", {{"other_user_id", neighbour}});
        server.Perform(neighbour, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    }
};

TEST_F(FriendsLaunch, StrangersBecomeFriendsAndPartAgain) {
    StartNewGame({.livingRoom = 2});
    OpenFriends();
    player.SaveScreenshot("friends_none");

    player.Type("Player Name", "nobody at all");
    player.PressEnter();
    player.WaitFor("No other player has this name.");
    player.Type("Player Name", "WILL");
    player.Tap("Search");
    player.WaitFor("Willow");
    player.SaveScreenshot("friends_search");
    player.Tap("Add");
    Await([&] { return player.CanTap("Cancel"); });
    player.Tap("Requests Sent");
    EXPECT_TRUE(player.SeesInCell("Willow", "Cancel"));
    // Willow's own request answers the one the player sent, so she leaves this list and its empty
    // text appears.
    server.Perform(willow, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    player.WaitFor("Here you'll see players who haven't answered your friend request yet.");

    server.Perform(hazel, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    // Ids 900003 to 900005 ask too. Without Hazel, who is rejected, "Accept All" takes these
    // three; with Willow that makes the 4 in "Unfriend (4)".
    for (int i = 3; i < 6; ++i)
        server.Perform(900000 + i, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    player.Tap("Requests");
    player.WaitFor("Hazel");
    player.SaveScreenshot("friends_requests");
    // The rename happens while her request is listed, so the row has to change in place.
    server.Perform(hazel, "game/user/consume_rename_token/", {{"item_id", 601}, {"new_name", "Juniper"}});
    player.WaitFor("Juniper");
    player.TapInCell("Juniper", "Reject");
    Await([&] { return !player.Sees("Juniper"); });
    player.Tap("Accept All");
    player.WaitFor("You don't have any friend requests.");

    player.Tap("Friends");
    player.Tap("Clear");
    Await([&] { return player.Sees("Willow"); });
    player.TapInCell("Willow", "Person");
    player.WaitForView("Hud/ProfileMiniPopup");
    player.PressBack();
    player.Tap("Select");
    player.TapInCell("Willow", "Choose");
    player.WaitFor("Unfriend (1)");
    player.Tap("Select All");
    player.SaveScreenshot("friends_selected");
    player.Tap("Unfriend (4)");
    player.Tap("Yes");
    Await([&] { return !player.Sees("Willow"); });
    player.SaveScreenshot("friends_parted");

    player.PressBack();
    server.Perform(willow, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    // The dialog is closed here, so the test waits on the store instead of a text.
    Await([] { return RelationshipStore::Instance().followers.Contains(willow); });
    player.Tap("Friends");
    player.Tap("Requests");
    player.TapInCell("Willow", "Accept");
}

} // namespace
} // namespace Pellory
