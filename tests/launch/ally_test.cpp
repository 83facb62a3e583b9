/*
 * Plays through the market for allies from both sides: first the player searches for, hires and
 * drops the allies of neighbours, then neighbours hire and drop the player's own. The client is
 * driven by taps, while the neighbours act through server.Perform, often while a view is open that
 * must show the change. The order of these acts matters, because a hire changes the price and
 * takes the ally from whoever had them before.
 */
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr int hazel = 900001, willow = 900002, basil = 900005;
// An ally id counts only together with the id of its player: Otto is {willow, 2} in the first test
// and {1, 2} in the second.
constexpr int mabel = 1, otto = 2;

class AllyLaunch : public LaunchTest {
protected:
    void OpenAllies() {
        player.Tap("Menu");
        player.Tap("Allies");
        player.WaitFor("Search Again");
    }
};

TEST_F(AllyLaunch, AnAllyIsFoundHiredAndDropped) {
    StartNewGame({.livingRoom = 3});
    OpenAllies();
    player.WaitFor("From Hazel");
    player.SaveScreenshot("allies_search");
    // Twenty nines don't fit into 64 bits. The field must fall back to the largest signed value,
    // 9,223,372,036,854,775,807, whose beginning is checked.
    player.Type("Highest Price", "99999999999999999999");
    player.PressEnter();
    AwaitText("9,223,372,036");
    // A text without digits must not break the search, and "1 50" counts as 150. Otto costs
    // exactly 150 and stays in the list, so the limit is inclusive.
    player.Type("Lowest Price", "a few");
    player.Type("Highest Price", "1 50");
    player.PressEnter();
    Await([&] { return !player.Sees("From Hazel"); });
    EXPECT_TRUE(player.SeesInCell("From Willow", "150"));

    // The hire makes Otto dearer than the limit of 150, so the new search must not show him.
    server.Perform(hazel, "game/ally/buy_ally/",
                   {{"ally_user_id", willow}, {"ally_id", otto}, {"expected_cost", 1000}});
    player.Tap("Search Again");
    Await([&] { return !player.Sees("Otto"); });

    player.Tap("By Player");
    player.Type("Ally's Player", "hazel");
    player.PressEnter();
    player.WaitFor("From Hazel");
    player.Tap("Mabel");
    player.WaitFor("Belongs to");
    player.SaveScreenshot("ally_detail");
    player.Tap("Avatar");
    player.WaitFor("Soup at six. Bring a spoon!");
    player.PressBack();
    player.Tap("Add Friend");
    // The button changes its label with the state of the request, so each tap waits for the label
    // that the tap before it brings.
    player.WaitFor("Cancel Request");
    player.Tap("Cancel Request");
    player.WaitFor("Add Friend");
    player.Tap("Add Friend");
    // Hazel's own request answers the player's. This makes them friends, and "Message" appears.
    server.Perform(hazel, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    player.WaitFor("Message");
    player.Tap("Message");
    player.WaitForView("Social/PrivateChatDialog");
    player.PressBack();
    player.Tap("Block");
    player.WaitFor("Unblock");
    player.Tap("Unblock");
    player.WaitFor("Block");

    // Raises Mabel's price while her details are open. The first tap on "Hire" must then show the
    // new price, 312, and only the second one hires her.
    server.Perform(willow, "game/ally/buy_ally/",
                   {{"ally_user_id", hazel}, {"ally_id", mabel}, {"expected_cost", 1000}});
    player.Tap("Hire");
    AwaitText("312");
    player.SaveScreenshot("ally_price_changed");
    player.Tap("Hire");
    player.WaitFor("Drop");
    EXPECT_TRUE(player.SeesInCell("From Hazel", "Drop")) << "the list beneath has heard of it too";
    // The first "Drop" opens the question, the second one confirms it.
    player.Tap("Drop");
    player.WaitFor("Drop ally?");
    player.Tap("Drop");
    player.WaitFor("Hire");
    // Hires her once more, so that the "Hired" list has an entry to drop.
    player.Tap("Hire");
    player.WaitFor("Drop");
    player.PressBack();

    player.Tap("Hired");
    player.WaitFor("From Hazel");
    player.SaveScreenshot("allies_hired");
    player.Tap("Drop");
    player.WaitFor("Drop ally?");
    player.Tap("Drop");
    player.WaitFor("Hire");
}

TEST_F(AllyLaunch, ThePlayersOwnHeroesEarnSomething) {
    StartNewGame({.livingRoom = 3});
    const auto buy = [&](int neighbour) {
        server.Perform(neighbour, "game/ally/buy_ally/",
                       {{"ally_user_id", 1}, {"ally_id", otto}, {"expected_cost", 1000}});
    };
    buy(hazel);
    // The order matters: the player hires Mabel first and Basil then takes her away, which gives
    // the message "Now works for Basil instead".
    for (const int buyer : {1, basil})
        server.Perform(buyer, "game/ally/buy_ally/",
                       {{"ally_user_id", hazel}, {"ally_id", mabel}, {"expected_cost", 1000}});
    // Leaves the player too few snacks to hire the allies of this test. So the client's search doesn't find them, and
    // it must fetch an ally when the player taps a message about them.
    server.ChangePlayer(R"({"resources": {"2": {"amount": 100}}})");
    OpenAllies();
    player.Tap("Activity");
    player.WaitFor("Hired by Hazel");
    // Happens while the activity list is open, which must show it without being opened again.
    buy(willow);
    player.WaitFor("Hired by Willow");
    server.Perform(willow, "game/ally/drop_ally/", {{"ally_user_id", 1}, {"ally_id", otto}});
    player.WaitFor("No longer works for Willow");
    player.SaveScreenshot("allies_activity");
    player.Tap("Collect");
    Await([&] { return !player.CanTap("Collect"); });
    player.Tap("Hired by Hazel");
    player.WaitForView("Social/AllyDetailPopup");
    player.SaveScreenshot("ally_own");
    player.PressBack();
    player.Tap("Now works for Basil instead");
    player.WaitFor("Belongs to");
    EXPECT_TRUE(player.Sees("Works for Basil"));
    player.SaveScreenshot("ally_lost");
    player.PressBack();
    // The row leads to two places: its text has opened the ally, and its avatar opens the profile
    // of a player.
    player.TapInCell("Now works for Basil instead", "Avatar");
    player.WaitFor("Looking for Crewmates who read");
    player.PressBack();
    player.Tap("Offered");
    player.WaitFor("Otto");
    player.SaveScreenshot("allies_offered");
}

} // namespace
} // namespace Pellory
