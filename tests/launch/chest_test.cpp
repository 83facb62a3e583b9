/*
 * Plays the crew's chests through the client's screens: another crew member buys products on the
 * local server, and the client then shows, opens and clears the chests that come of them. The one
 * test is a running story, so each part builds on the chests and keys that the parts before have
 * left. A fault is injected before the tap whose call it is to hit, which covers a refused call as
 * well as calls whose answers are lost.
 */
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr int willow = 900002;
constexpr const char* openPath = "game/clan_reward/open_user_clan_chest/";
constexpr const char* clearPath = "game/clan_reward/clear_user_clan_chest/";

class ChestLaunch : public LaunchTest {
protected:
    void HaveWillowBuy(const char* product) {
        server.Perform(willow, "game/purchase/buy_local_store_product/",
                       {{"product_id", product}, {"product_count", 1}});
    }

    void OpenChests() {
        player.Tap("Menu");
        player.Tap("Crew");
        player.WaitFor("Chests");
        player.Settle();
        player.Tap("Chests");
        player.WaitForView("Events/ClanChestDialog");
        player.Settle();
    }
};

TEST_F(ChestLaunch, WhatCrewmatesGiveIsOpenedClearedAndBringsALoyaltyGift) {
    StartNewGame({.livingRoom = 2, .crew = 1});
    HaveWillowBuy("pellory.fruit_baskets");
    AwaitText("You received a Fruit Basket from Willow.");
    player.SaveScreenshot("chests_toast");
    player.Tap("Menu");
    player.Settle();
    player.SaveScreenshot("chests_badge");
    player.PressBack();
    OpenChests();
    player.SaveScreenshot("chests_new");

    // Refuses a single call, so the first tap ends in the message. The second tap on the same cell
    // shows that the refusal has left the chest closed and usable.
    server.Inject(openPath, Fault::Refuse("Not now"));
    player.TapInCell("Fruit Basket", "Open");
    player.WaitFor("Not now");
    player.Tap("Okay");
    player.TapInCell("Fruit Basket", "Open");
    player.WaitFor("Clear All");
    // One basket has been opened by now, and the server has saved 2 keys for it.
    EXPECT_EQ(server.Saved("user_clan_chest_reward_stats.keys"), LocalServer::Value(2));
    player.Settle();
    player.SaveScreenshot("chests_opened");
    player.Tap("Clear");
    AwaitText("No chests right now.");
    EXPECT_EQ(CountRequests(clearPath), 1);

    // With these four, five baskets have been bought in all. The loyalty gift is expected once
    // they are opened, too.
    for (int i = 0; i < 4; ++i)
        HaveWillowBuy("pellory.fruit_baskets");
    Await([&] { return player.Sees("Open All"); });
    // Loses the answer to the next call, so that the client repeats this call.
    server.Inject("game/clan_reward/collect_all_user_clan_chest/", Fault::DropInBody());
    player.Tap("Open All");
    // Waits until the opened chests are shown. The answer to the call was lost, so the client learns of them from a
    // push, or when it repeats the call.
    Await([&] { return player.CanTap("Clear All"); });
    player.Tap("Clear All");
    AwaitText("No chests right now.");
    player.WaitFor("Open Loyalty Gift");
    player.Settle();
    player.SaveScreenshot("chests_loyalty_gift");
    player.Tap("About Loyalty");
    AwaitText("Collect enough Keys to get a loyalty gift.");
    player.Settle();
    player.SaveScreenshot("chests_loyalty_details");
    player.PressBack();
    // The gift is opened through the same path as a single chest. Its answer is lost, yet the
    // contents must show.
    server.Inject(openPath, Fault::DropInBody());
    player.Tap("Open Loyalty Gift");
    AwaitText("Gems");
    player.SaveScreenshot("chests_loyalty_revealed");

    HaveWillowBuy("pellory.crew_picnic");
    // Restarts the client after the purchase, so that the chest is older than this launch. It must
    // be listed under Picnics, but not announced again.
    Quit();
    Launch();
    AwaitGame();
    EXPECT_FALSE(player.Sees("You received a Picnic Basket from Willow.")) << "which was before";
    OpenChests();
    player.Tap("Picnics");
    player.WaitFor("Picnic Basket");
    player.Settle();
    player.SaveScreenshot("chests_picnic");
}

} // namespace
} // namespace Pellory
