/*
 * Tests that two players who share one server see the same friendship, messages and crew. One
 * client takes turns for both: `PlayAs` quits, swaps the device's storage and launches again,
 * while whoever isn't playing acts through direct calls to the server. Anything that has to
 * survive a turn must therefore come from the server or from that player's own storage. Names and
 * messages contain signs such as < and &, which have to appear as they were typed.
 */
#include "tests/launch/launch_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// Ids follow the order of creation: the new game makes player 1, and the first launch on Ben's
// empty device makes player 2.
constexpr int anna = 1, ben = 2;

/// Two players live in the same city, and each has a device. One of them plays with the client, and the other acts
/// through `server.Perform`.
class TwoPlayers : public LaunchTest {
protected:
    /// Creates both players, first Anna and then Ben. Afterwards, Ben is the one who plays.
    void Meet() {
        StartNewGame({.livingRoom = 2});
        PlayAs(ben);
    }

    // Switches to the other player's device. The storage is exchanged between `Quit` and `Launch`,
    // so that no running client sees it change. While `device` is empty, the client uses the
    // storage that Anna's game began with.
    void PlayAs(int userId) {
        Quit();
        device.reset();
        if (userId == ben)
            device.emplace(deviceOfBen.Path());
        Launch();
        // A launch may lead straight into the game or stop at a "Play" button, so this waits for
        // whichever comes first.
        Await([&] { return IsInGame() || player.Sees("Play"); });
        if (!IsInGame())
            player.Tap("Play");
        AwaitGame();
    }

    void Open(const char* button, const char* view) {
        // Views left open by earlier steps could cover the menu, so they are closed first.
        ViewManager::Instance().DismissAllNavigableViews();
        player.Settle();
        player.Tap("Menu");
        player.Tap(button);
        player.WaitForView(view);
        player.Settle();
    }
    void OpenFriends() { Open("Friends", "Social/FriendsDialog"); }
    void OpenChat(const char* tab) {
        ViewManager::Instance().DismissAllNavigableViews();
        player.Settle();
        player.Tap("Chat");
        player.Tap(tab);
    }

    void Write(const char* message) {
        player.Type("Message", message);
        player.PressEnter();
        // The message has to show up before the test goes on, since `PlayAs` may quit the client
        // right afterwards.
        AwaitText(message);
    }

    // Adds one direction only. Two players are friends once each has added the other.
    void Befriend(int userId, int other) {
        server.Perform(userId, "game/relationship/add_relationship/", {{"other_user_id", other}});
    }

private:
    // Declared before `device`, so that it is destroyed after it and the folder outlives the
    // storage that uses it.
    TempFolder deviceOfBen;
    std::optional<DeviceStorage> device;
};

TEST_F(TwoPlayers, AgreeOnTheirFriendshipAndOnWhatTheyWrote) {
    Meet();
    OpenFriends();
    player.Type("Player Name", "player1");
    player.PressEnter();
    player.WaitFor("Add");
    player.Tap("Add");
    // "Cancel" means that Ben's request is waiting. "Chat" takes its place once Anna has added him
    // too.
    Await([&] { return player.CanTap("Cancel"); });
    Befriend(anna, ben);
    Await([&] { return player.CanTap("Chat"); });
    player.Tap("Chat");
    player.WaitForView("Social/PrivateChatDialog");
    Write("Is 5 < 6, or is 7 > 8?");

    PlayAs(anna);
    AwaitText("Is 5 < 6, or is 7 > 8?");
    server.Perform(ben, "game/user/consume_rename_token/", {{"item_id", 601}, {"new_name", "Benjamin"}});
    OpenFriends();
    player.WaitFor("Benjamin");
    OpenChat("Private");
    player.Tap("Benjamin");
    player.WaitForView("Social/PrivateChatDialog");
    Write("<Neither>");
    player.Tap("Manage");
    player.Tap("Unfriend");
    player.Tap("OK");
    Await([&] { return !player.SeesView("Social/PrivateChatDialog"); });
    OpenChat("Private");
    player.WaitFor("Your private messages appear here.");
    OpenFriends();
    EXPECT_FALSE(player.Sees("Benjamin"));

    PlayAs(ben);
    // Unfriending has cleared the conversation for both. Ben must not see the old message as a
    // stranger, nor when the two are friends again.
    for (const bool areFriends : {false, true}) {
        if (areFriends) {
            Befriend(anna, ben);
            Befriend(ben, anna);
        }
        OpenChat("Private");
        player.WaitFor("Your private messages appear here.");
        EXPECT_FALSE(player.Sees("<Neither>"));
    }
    server.Perform(ben, "game/message/v2/set_blocked_user/", {{"blocked_user_id", anna}, {"blocked", true}});
    OpenFriends();
    player.Tap("Blocked Players");
    player.WaitFor("Player1");
    // The list of blocked players stays open during the rename and the deletion, so both changes
    // must reach a view that is already showing.
    server.Perform(anna, "game/user/consume_rename_token/", {{"item_id", 601}, {"new_name", "Annabel"}});
    player.WaitFor("Annabel");
    server.Perform(anna, "game/account_deletion/request_user_account_deletion/");
    Await([&] { return !player.Sees("Annabel"); });
    OpenFriends();
    player.WaitFor("Search for a player's name above, or meet other players in the chat.");
}

TEST_F(TwoPlayers, AgreeOnTheirCrew) {
    Meet();
    Open("Crew", "Social/GroupListDialog");
    player.Tap("Create a Crew");
    player.Type("Crew Tag", "<B>");
    player.Type("Crew Name", "Owls & <i>Co</i>");
    player.Tap("Create");
    player.WaitForView("Social/GroupInfoDialog");

    PlayAs(anna);
    Open("Crew", "Social/GroupListDialog");
    player.WaitFor("Owls & <i>Co</i>");
    player.TapInCell("Owls & <i>Co</i>", "Join");
    player.WaitForView("Social/GroupInfoDialog");
    player.Tap("Members");
    player.WaitFor("Player2");
    player.SaveScreenshot("two_players_crew");
    OpenChat("Crew");
    Write("Hello, boss!");

    PlayAs(ben);
    AwaitText("Hello, boss!");
    OpenChat("Crew");
    // The tag itself is "<B>", and the chat puts square brackets around it.
    EXPECT_TRUE(player.Sees("[<B>] Player1"));
    server.Perform(anna, "game/account_deletion/request_user_account_deletion/");
    Open("Crew", "Social/GroupInfoDialog");
    // Anna's deletion must also take her out of the crew, which leaves Ben as its one member.
    player.WaitFor("1 / 20");
}

} // namespace
} // namespace Pellory
