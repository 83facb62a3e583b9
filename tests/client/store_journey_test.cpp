/*
 * Goes through the store's offers, gems and supplies, then relaunches the game to see that
 * products once shown no longer count as new. `NewProducts` reads that from the store's own lists,
 * not from the screen, so the second half needs no open dialog.
 */
#include "game/inventory/model/bank_store.h"
#include "game/store/model/catalogue/store_store.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

constexpr const char* store = "Store/StoreDialog";

class StoreJourney : public LaunchTest {
protected:
    void OpenStore() {
        player.Tap("Store");
        player.WaitForView(store);
        // The dialog can be up before its products are, so its view alone is not enough to go on.
        Await([&] { return player.Sees("Starter Bundle"); });
        player.Settle();
    }

    void Close() {
        player.PressBack();
        player.Settle();
    }

    static std::vector<std::string> NewProducts() {
        // A copy, so joining the second list to it leaves the store's own lists alone.
        std::vector<std::string> products = StoreStore::Instance().unviewedIapPurchasableProducts.ToVector();
        std::ranges::copy(StoreStore::Instance().unviewedPurchasableProducts.ToVector(), std::back_inserter(products));
        return products;
    }
};

TEST_F(StoreJourney, EveryTabHasItsProductsAndWhatWasSeenStaysSeen) {
    StartNewGame({.livingRoom = 2});
    OpenStore();
    player.SaveScreenshot("store_offers");
    EXPECT_TRUE(player.Sees("$4.99"));
    player.Scroll("Products", 700);
    player.Settle();
    player.SaveScreenshot("store_offers_end");
    player.Tap("Gems");
    player.WaitFor("100 Gems");
    player.SaveScreenshot("store_gems");
    player.Tap("Supplies");
    player.WaitFor("Attic Chest");
    player.SaveScreenshot("store_supplies");
    player.Scroll("Products", 700);
    player.Settle();
    player.SaveScreenshot("store_supplies_end");
    Close();
    Quit();

    Launch();
    AwaitGame();
    // The lists are compared only once product details have arrived, since a freshly launched
    // store may still be empty.
    Await([] { return !StoreStore::Instance().iapProductDetails.IsEmpty(); });
    Play(1);
    EXPECT_EQ(NewProducts(), std::vector<std::string>{"pellory.gift"}) << "which is free, and so always worth a look";
}

} // namespace
} // namespace Pellory
