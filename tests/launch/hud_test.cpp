/*
 * Plays a new game and taps through the home screen's counters, menu and timer list, checking what
 * opens, what is merely explained and what the player gets. Actions go through `player`, while
 * `server` sets up the saved state and is read to confirm the results. A change on the server
 * reaches the client with some delay, so the tests wait for its effect before they go on. Views
 * are closed in the reverse order of their opening, because each step expects to find the screen
 * that the previous one left.
 */
#include "game/common/unfolding/unfolding_service.h"
#include "game/inventory/model/resource_store.h"
#include "runtime/format.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using HudLaunch = LaunchTest;

TEST_F(HudLaunch, TheMenuLeadsToWhatIsOpenAndExplainsWhatIsNot) {
    StartNewGame();
    player.SaveScreenshot("hud_home");
    for (const char* shown : {"2k", "800", "500", "200", "Rank"})
        EXPECT_TRUE(player.Sees(shown)) << shown;

    for (const auto& [button, floor] : {std::pair{"Bedrooms", "2F"}, {"Home", "1F"}}) {
        player.Tap(button);
        player.WaitFor(floor);
        player.Settle();
        // The highlight must sit under the button that was just tapped, so it has to move together
        // with the floor.
        EXPECT_EQ(player.Find("Lit").Parent()->Name(), button);
    }

    for (const auto& [counter, countsOwned] : {std::pair{"Points", true}, {"Resource 4", false}}) {
        player.Tap(counter);
        player.SaveScreenshot(Format("hud_{0}", counter));
        EXPECT_EQ(player.Sees("Owned: 200"), countsOwned) << counter;
        EXPECT_FALSE(player.Sees("Protection Details")) << counter;
        player.Tap("Close");
    }
    player.Tap("2k");
    player.SaveScreenshot("hud_coins");
    EXPECT_TRUE(player.Sees("Your Living Room makes Coins. You need Coins for nearly everything.") &&
                player.Sees("3k"));
    player.Tap("Get More");
    // A purse is worth 500 coins, so the counter goes from 2k to 2.5k. The coin dialog is still
    // open behind this view and shows the full number after the step back.
    player.TapInCell("Purse of Coins", "Use");
    player.WaitFor("2.5k");
    player.PressBack();
    player.WaitFor("Owned: 2,500");
    player.Tap("Protection Details");
    EXPECT_TRUE(player.Sees("3000") && player.Sees("1000")) << "a defender adds to it";
    player.PressBack();
    player.PressBack();

    player.Tap("Store");
    player.WaitForView("Store/StoreDialog");
    player.PressBack();

    player.Tap("Menu");
    player.SaveScreenshot("hud_menu");
    for (const auto& [button, view] :
         {std::pair{"Inventory", "Inventory/InventoryDialog"}, {"Account", "Account/NuvoId"}}) {
        player.Tap(button);
        player.WaitForView(view);
        player.PressBack();
    }
    for (const char* missing : {"Help", "Community", "More Games"})
        EXPECT_FALSE(player.Sees(missing)) << missing;
    player.Tap("Research");
    // With the first living room, the entry explains what it needs instead of opening the research
    // view. Two steps back then close the explanation and the menu.
    AwaitText("Living Room");
    player.SaveScreenshot("hud_menu_locked");
    player.PressBack();
    player.PressBack();

    server.SetLivingRoom(2);
    // The client learns of the new level a little later. A tap before that would still meet the
    // locked entry.
    Await([] { return UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH); });
    player.Tap("Menu");
    player.Tap("Research");
    player.WaitForView("Research/ResearchListDialog");
    player.PressBack();
    player.PressBack();

    player.Tap("City");
    player.WaitFor("Doorstep Sale");
}

TEST_F(HudLaunch, ResourcesAreCollectedAndWorkIsFollowedInTheTimerMenu) {
    StartNewGame();
    server.ChangePlayer(R"({"resources": {"1": {"amount": 500}}})");
    player.WaitFor("Collect");
    // A new player has 2,000 coins, which would already satisfy the check for more than 500 below.
    // Waiting for exactly 500 makes sure that the increase comes from collecting.
    Await([] { return ResourceStore::Instance().GetDisplayedAmount(1) == 500; });
    player.Tap("Collect");
    Await([] { return ResourceStore::Instance().GetDisplayedAmount(1) > 500; });
    // Reads the collected sum from the server instead of expecting a fixed one. The upgrade costs
    // 400, so 520 coins, for example, must become 120 after "Start".
    const int coins = static_cast<int>(server.Saved("resources.1.amount").As<double>());
    player.WaitFor(std::to_string(coins));

    player.Tap("Timers");
    player.SaveScreenshot("hud_timers_idle");
    player.Tap("Go");
    player.WaitForView("Home/RoomUpgradePopup");
    player.Tap("Start");
    player.WaitFor("Building");
    player.PressBack();
    player.WaitFor(std::to_string(coins - 400));
    player.SaveScreenshot("hud_timers_running");

    // For more than 10 seconds, `Play` takes steps of 0.25 seconds, so this runs 160 steps.
    Play(40);
    player.WaitFor("Ready!");
    player.SaveScreenshot("hud_timers_ready");
    player.Tap("Complete");
    player.WaitFor("Builder");
    EXPECT_EQ(server.Saved("user_lands.1.building_level"), 2);
    // Level 2 also unfolds research, so its desk turns up in the list without a restart.
    player.WaitFor("Research Desk");
    player.SaveScreenshot("hud_timers_unfolded");
}

TEST_F(HudLaunch, TheCountersSayWhatIsNotProtected) {
    StartNewGame({.livingRoom = 3});
    server.ChangePlayer(R"({"resources": {"1": {"amount": 13000}}})");
    Await([] { return ResourceStore::Instance().GetDisplayedAmount(1) >= 13000; });
    player.Tap("Resource 1");
    AwaitText("Coins in danger!");
    player.SaveScreenshot("hud_coins_protected");
}

} // namespace
} // namespace Pellory
