/*
 * Plays one long session in the inventory: uses several items at once, browses the furniture, buys
 * with points and makes up for missing energy. The steps build on each other, since the coins,
 * points and item counts that one step leaves are the numbers that the next one expects. Results
 * are checked on the screen, in the client's stores and in the server's save, so a client that
 * only pretends to have bought something would be noticed.
 */
#include "game/inventory/model/bank_store.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "tests/launch/launch_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr const char* inventory = "Inventory/InventoryDialog";
constexpr const char* usePicker = "Inventory/UseMultiplePopup";
constexpr const char* buyPicker = "Inventory/BuyMultiplePopup";
constexpr const char* purchasePath = "game/item/purchase_items_with_points/";

using InventoryLaunch = LaunchTest;

TEST_F(InventoryLaunch, ItemsAreUsedAndBoughtAndWhatIsShortIsExplainedOrMadeUp) {
    StartNewGame();
    // Row 201 is the Purse of Coins. The five purses are what the picker below counts as "3 of 5".
    server.ChangePlayer(R"({"user_items": {"201": {"count": 5}}})");
    ViewManager::Instance().PresentView({inventory, "dialog"});
    player.WaitFor("1 Minute Speedup");
    player.SaveScreenshot("inventory_items");

    player.Tap("Resources");
    player.SaveScreenshot("inventory_resources");
    player.TapInCell("Purse of Coins", "Use Several");
    player.WaitForView(usePicker);
    // Dropping the knob at the bar's own point chooses 3 of the 5 purses, which are worth 3 x 500
    // = 1,500 coins.
    player.input.Drag(InputDriver::PointOf(player.Find("Knob")), InputDriver::PointOf(player.Find("Bar")));
    player.WaitFor("3 of 5");
    EXPECT_TRUE(player.Sees("+1,500"));
    player.SaveScreenshot("inventory_use_picker");
    player.Tap("Use");
    AwaitText("You used Purse of Coins x 3");
    Await([&] { return !player.SeesView(usePicker); });
    // The 2,000 coins of a new player and the 1,500 from the purses make 3,500.
    EXPECT_EQ(server.Saved("resources.1.amount"), 3500);
    EXPECT_TRUE(player.SeesInCell("Purse of Coins", "Owned: 2"));
    player.Tap("You used Purse of Coins x 3");

    player.Tap("Home");
    player.SaveScreenshot("inventory_home_furniture");
    player.Tap("Kitchen");
    EXPECT_TRUE(player.Sees("Trusty Stove"));
    EXPECT_FALSE(player.Sees("Sagging Sofa"));
    player.Tap("Razezes");
    player.SaveScreenshot("inventory_hero_furniture");
    for (const char* leadsOn : {"Single Bed", "Recycle"}) {
        player.Tap(leadsOn);
        // What has opened covers the inventory, so its "Shop" tab can't be tapped until the step
        // back.
        EXPECT_FALSE(player.CanTap("Shop"));
        player.PressBack();
    }

    player.Tap("Shop");
    player.SaveScreenshot("inventory_shop");
    player.TapInCell("5 Minute Speedup", "Buy");
    player.WaitForView(buyPicker);
    player.Type("Amount", "11");
    player.Tap("Buy");
    player.WaitForView("Common/InsufficientResourcesPopup");
    player.SaveScreenshot("inventory_short_of_points");
    // The client notices by itself that 11 x 20 = 220 points are more than the player's 200, and
    // doesn't ask the server.
    EXPECT_EQ(CountRequests(purchasePath), 0);
    player.Tap("More Offers");
    player.WaitForView("Store/StoreDialog");
    player.Tap("Supplies");
    player.PressBack();

    ViewManager::Instance().PresentView({inventory, "dialog"});
    player.WaitFor("Shop");
    player.Tap("Shop");
    player.TapInCell("5 Minute Speedup", "Buy");
    player.Type("Amount", "11");
    // Three taps on "Less" and one on "More" turn 11 into 9. These cost 9 x 20 = 180 points and
    // leave 20 of the 200.
    for (int tap = 0; tap < 3; ++tap)
        player.Tap("Less");
    player.Tap("More");
    player.SaveScreenshot("inventory_buy_picker");
    player.Tap("Buy");
    AwaitText("You purchased 5 Minute Speedup x 9");
    Await([&] { return !player.SeesView(buyPicker); });
    EXPECT_EQ(BankStore::Instance().Points(), 20);
    // Nine were bought, so the new player already had one.
    EXPECT_TRUE(player.SeesInCell("5 Minute Speedup", "Owned: 10"));
    player.PressBack();

    server.ChangePlayer(R"({"bank_account": {"points": 45}})");
    Await([] { return BankStore::Instance().Points() == 45; });
    // Returns true if the player has less than 60 energy, and then also shows the view that the
    // next steps need. So the test can't go on if this fails.
    ASSERT_TRUE(UIInventoryService::DisplayViewIfEnergyUnmet(Energy::Type::PVE, 60));
    player.WaitFor("Super Smoothie");
    player.SaveScreenshot("inventory_short_of_energy");
    player.TapInCell("Super Smoothie", "Buy");
    player.SaveScreenshot("inventory_buy_and_use");
    player.Tap("Buy & Use");
    AwaitText("You purchased and used Super Smoothie x 1");
    EXPECT_FALSE(UIInventoryService::DisplayViewIfEnergyUnmet(Energy::Type::PVE, 60));
    // The smoothie costs 40 of the 45 points. It is used at once, so none is left in row 302.
    EXPECT_EQ(server.Saved("bank_account.points"), 5);
    EXPECT_EQ(server.Saved("user_items.302.count"), 0);
}

} // namespace
} // namespace Pellory
