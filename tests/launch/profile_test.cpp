/*
 * Lets a player shape their own profile, get to know a neighbour, and visit one home after
 * another. The player acts through the screen, while neighbours act through calls that the server
 * performs under their ids. Results are checked on the screen, in the saved data and, for the
 * city, in the client's own store. Within a test, later steps rely on earlier ones: the name that
 * is finally accepted is looked for in the crew, in the city and after a restart.
 */
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/realm/model/realm_store.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr int hazel = 900001, willow = 900002;
/// The index of the panda among the pictures that the player can choose.
constexpr size_t panda = 5;

class ProfileLaunch : public LaunchTest {
protected:
    // Also used right after a launch, when the button may not be ready to be tapped yet.
    void OpenOwnProfile() {
        Await([&] { return player.CanTap("Profile"); });
        player.Tap("Profile");
        player.WaitForView("Hud/ProfileMiniPopup");
    }

    void SaveWhenCalm(const char* screenshot) {
        player.Settle();
        player.SaveScreenshot(screenshot);
    }
};

TEST_F(ProfileLaunch, APlayerBecomesSomebody) {
    StartNewGame({.livingRoom = 2, .crew = 1});
    // The tags in this comment must not appear on the wall, where it is expected as "Lovely
    // curtains!".
    server.Perform(hazel, "game/message/post_user_comment/",
                   {{"to_user_id", 1}, {"comment", "Lovely <b>curtains</b>!"}});
    server.Perform(willow, "game/message/post_user_comment/", {{"to_user_id", 1}, {"comment", "Is that your cat?"}});
    OpenOwnProfile();
    AwaitText("Tap here to write your motto.");
    SaveWhenCalm("profile_own");
    int power = 0;
    // Only active heroes count. With active heroes of 120 and 80 and an inactive one of 50, the
    // profile must show 200.
    for (const auto& [type, hero] : HeroStore::Instance().userHeroes)
        power += hero->active ? UserHeroExtension::GetTotalInfluenceStat(*hero) : 0;
    EXPECT_TRUE(player.Sees(ToText(power))) << "as the heroes' own screens say";

    player.Tap("Picture");
    player.WaitForView("Hud/AvatarSelectionModal");
    SaveWhenCalm("profile_pictures");
    // The index counts from zero, so this is the sixth picture. The list must hold at least that
    // many, because the access isn't checked.
    player.input.Tap(player.Find("Pictures").GetComponentsInChildren<AvatarWidgetPopulator>()[panda]->Node());
    player.Tap("That's Me!");
    Await([&] { return !player.SeesView("Hud/AvatarSelectionModal"); });
    EXPECT_EQ(server.Saved("user.avatar_id"), Value(618));
    EXPECT_EQ(CountRequests("game/user/select_avatar/"), 1);

    player.Tap("Tap here to write your motto.");
    // The line break is typed on purpose. The profile shows the motto on one line, with a space in
    // its place.
    player.Type("Your Motto", "Dusting\nthe chandelier");
    SaveWhenCalm("profile_status");
    player.Tap("Save");
    AwaitText("Dusting the chandelier");

    player.Tap("Name");
    // The neighbour is called "Hazel", so the name counts as taken even when its case differs.
    player.Type("New Name", "hazel");
    player.Tap("Change");
    AwaitText("Somebody else already has this name. Please choose another one.");
    player.Tap("Okay");
    player.WaitForView("Hud/NameChangePopup");
    SaveWhenCalm("profile_name");
    // The brackets, the space and the exclamation mark are dropped, which leaves "Juniper".
    player.Type("New Name", "<Juni per>!");
    // The server carries out the renaming, but its answer gets lost. The player must still end up
    // with the new name and without an error to dismiss.
    server.Inject("game/user/consume_rename_token/", LocalServer::Fault::DropInBody());
    player.Tap("Change");
    Await([&] { return !player.SeesView("Hud/NameChangePopup") && player.Sees("Juniper"); });
    player.Tap("Name");
    player.Type("New Name", "Jupiter");
    player.Tap("Change");
    // The first renaming has used up the token, so a second one is refused until the player gets
    // another.
    player.WaitFor("You don't own a rename token! Perhaps you've already used yours?");
    player.Tap("Okay");
    SaveWhenCalm("profile_name_tag");
    server.ChangePlayer(R"({"user_items": {"601": {"count": 1}}})");
    // The popup is still open with "Jupiter" in it. Its changed text shows that the new tag has
    // arrived, and only then can the name be sent again.
    Await([&] { return player.Sees("Write your name on your Name Tag. To change it later, you need a new tag."); });
    player.Tap("Change");
    Await([&] { return !player.SeesView("Hud/NameChangePopup") && player.Sees("Jupiter"); });

    player.Tap("Wall");
    AwaitText("Is that your cat?");
    player.Tap("Delete Comments");
    // Chooses only Willow's comment. Hazel's must survive the deletion.
    player.TapInCell("Is that your cat?", "Choose");
    SaveWhenCalm("profile_wall_tidying");
    player.Tap("Delete");
    player.Tap("OK");
    Await([&] { return !player.Sees("Is that your cat?"); });
    EXPECT_TRUE(player.Sees("Lovely curtains!"));
    player.Tap("Done");

    player.Tap("About");
    player.Tap("Crew");
    player.Tap("Members");
    player.WaitFor("Jupiter");
    SaveWhenCalm("profile_crew");
    player.PressBack();
    player.PressBack();
    player.Tap("City");
    Await([&] { return player.CanTap("Minimap"); });
    // The city keeps the owner's name in its own data, which must have followed the renaming.
    EXPECT_EQ(RealmStore::Instance().UserCitySite()->ownerUsername, "Jupiter");
    SaveWhenCalm("profile_city");

    Quit();
    Launch();
    AwaitGame();
    OpenOwnProfile();
    AwaitText("Dusting the chandelier");
    EXPECT_TRUE(player.Sees("Jupiter"));
    SaveWhenCalm("profile_own_kept");
}

TEST_F(ProfileLaunch, ANeighbourIsMetBefriendedAndWrittenTo) {
    StartNewGame({.livingRoom = 2, .crew = 1});
    server.Perform(hazel, "game/message/v2/send_global_message/", {{"message", "Who would like some soup?"}});
    AwaitText("Who would like some soup?");
    player.Tap("Chat");
    player.Tap("City");
    player.TapInCell("Who would like some soup?", "Avatar");
    player.WaitForView("Hud/ProfileMiniPopup");
    AwaitText("Soup at six. Bring a spoon!");
    SaveWhenCalm("profile_neighbour");
    player.Tap("Chat");
    // Before the two are friends, the chat button only explains why it doesn't open a chat.
    AwaitText("You need to be friends to chat!");

    player.Tap("Add Friend");
    // The same button asks for friendship and withdraws the request, so its new label is awaited
    // before each further tap.
    player.WaitFor("Withdraw Request");
    player.Tap("Withdraw Request");
    player.WaitFor("Add Friend");
    player.Tap("Add Friend");
    player.WaitFor("Withdraw Request");
    // Now both sides have asked, which makes them friends, and there is no request left to
    // withdraw.
    server.Perform(hazel, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    Await([&] { return !player.Sees("Withdraw Request"); });
    // The second round shows that the menu can be opened again after a tap beside it has closed
    // it.
    for (int i = 0; i < 2; ++i) {
        player.Tap("Manage");
        player.WaitFor("Unfriend");
        player.TapAt("Outside");
        Await([&] { return !player.Sees("Unfriend"); });
    }
    player.Tap("Wall");
    player.Type("Message", "I would! 🥕");
    player.Tap("Send");
    // Waits for the words alone, since a label may hold another character in place of the emoji.
    AwaitText("I would!");
    player.TapInCell("Best soup in town. Twice.", "Avatar");
    player.WaitFor("Do not disturb: napping");
    player.PressBack();
    player.Tap("Best soup in town. Twice.");
    AwaitText("Report");
    SaveWhenCalm("profile_wall");
    player.Tap("Report");
    player.Tap("Harassment/Bullying");
    player.Type("What Happened", "Twice is one too many.");
    player.Tap("Send Report");
    player.Tap("OK");
    AwaitText("The message has been reported!");
    player.Tap("About");

    // Goes round from the profile to the crew and back to the profile twice. The profile must be
    // gone whenever the crew is open, so that the views don't pile up.
    for (int i = 0; i < 2; ++i) {
        player.Tap("Crew");
        AwaitText("Up late");
        EXPECT_FALSE(player.SeesView("Hud/ProfileMiniPopup"));
        player.Tap("Members");
        player.WaitFor("Poppy");
        player.TapInCell("Hazel", "Avatar");
        player.WaitForView("Hud/ProfileMiniPopup");
        player.WaitFor("Leader");
    }
    player.Tap("Chat");
    player.WaitForView("Social/PrivateChatDialog");
}

TEST_F(ProfileLaunch, ASecondVisitBeginsDuringTheFirst) {
    StartNewGame({.livingRoom = 2});
    server.Perform(willow, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    server.Perform(hazel, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    player.Tap("Menu");
    // This view shows the friend requests first, because two players have asked to become friends.
    player.Tap("Friends");
    player.TapInCell("Hazel", "Avatar");
    player.Tap("Visit");
    Await([&] { return player.CanTap("Leave"); });
    EXPECT_TRUE(player.Sees("Hazel's Home"));

    // This request arrives during the visit to Hazel. Its notice offers a way to the friends view
    // without leaving her home first.
    server.Perform(900003, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    Await([&] { return player.Sees("Rowan") && player.CanTap("Open"); });
    player.Tap("Open");
    player.WaitForView("Social/FriendsDialog");
    player.Tap("Requests");
    player.TapInCell("Willow", "Avatar");
    player.Tap("Visit");
    // "Leave" can already be tapped during the first visit, so only the title tells that the
    // second has begun.
    Await([&] { return player.CanTap("Leave") && player.Sees("Willow's Home"); });
    SaveWhenCalm("profile_second_visit");
    EXPECT_FALSE(player.Sees("Hazel's Home"));
    EXPECT_FALSE(player.Sees("Menu"));
    // Leaving once must lead straight to the player's own home, and not back to Hazel's.
    player.Tap("Leave");
    Await([&] { return player.CanTap("Menu"); });
}

} // namespace
} // namespace Pellory
