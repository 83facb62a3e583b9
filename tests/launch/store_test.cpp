/*
 * Buys goods of different kinds in the shop and checks what the player pays and receives. The
 * helpers build on one another: `OpenStore` waits until the products are there, `Buy` goes from a
 * product to its purchase, and `SeeRewards` taps the reveal away until the shop can be used again.
 * Results are checked against the stores of the game, the data saved on the server and the texts
 * in view. Balances carry over from one purchase to the next within a test, so the order of the
 * purchases matters for the expected sums.
 */
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/store/model/catalogue/store_store.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr const char* store = "Store/StoreDialog";

class StoreLaunch : public LaunchTest {
protected:
    // Waits for the `Starter Bundle` as a sign that the products have been loaded. It suits only
    // games in which the bundle is on sale, so a test without it has to open the shop by itself.
    void OpenStore() {
        player.Tap("Store");
        player.WaitForView(store);
        Await([&] { return player.Sees("Starter Bundle"); });
        player.Settle();
    }

    // Expects the tab that lists the product to be open already. `product` is the visible label
    // and also becomes part of the screenshot's name. `costsGems` must be true only for goods paid
    // with gems, as these ask for confirmation with `Yes`.
    void Buy(const char* product, const char* view, bool costsGems) {
        player.ScrollTo("Products", product);
        player.Tap(product);
        player.WaitForView(view);
        player.Settle();
        player.SaveScreenshot(std::string("store_buy_") + product);
        player.Tap("Buy");
        if (costsGems)
            player.Tap("Yes");
        SeeRewards();
    }

    /// Taps through the reveal of the rewards, until the shop is visible again.
    void SeeRewards() {
        // The condition is evaluated again and again, and each pass makes at most one tap. This
        // copes with any number of rewards in either style of reveal.
        Await([&] {
            if (player.CanTap("Continue"))
                player.Tap("Continue");
            else if (player.Sees("Tap to continue"))
                player.input.Tap(Vector2{375, 330});
            // Both tabs can be tapped only when nothing covers the shop any more.
            return player.CanTap("Gems") && player.CanTap("Offers");
        });
        player.Settle();
    }

    void Close() {
        player.PressBack();
        player.Settle();
    }

    // Joins the unseen products that are sold through the platform's shop with all other unseen
    // ones, in that order.
    static std::vector<std::string> NewProducts() {
        std::vector<std::string> products =
            StoreStore::Instance().seenProducts.unviewedIapPurchasableProducts.ToVector();
        std::ranges::copy(StoreStore::Instance().seenProducts.unviewedPurchasableProducts.ToVector(),
                          std::back_inserter(products));
        return products;
    }
};

TEST_F(StoreLaunch, EveryTabHasItsProductsAndWhatWasSeenStaysSeen) {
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
    // The details of the paid products arrive some time after the launch. Checking earlier could
    // miss products that would wrongly count as new.
    Await([] { return !StoreStore::Instance().iapProductDetails.IsEmpty(); });
    Play(1);
    EXPECT_EQ(NewProducts(), std::vector<std::string>{"pellory.gift"}) << "which is free, and so always worth a look";
}

TEST_F(StoreLaunch, GoodsAreTakenForNothingForMoneyAndForGemsUntilTheyRunOut) {
    StartNewGame({.livingRoom = 2});
    OpenStore();
    player.ScrollTo("Products", "Gift Basket");
    player.Tap("Gift Basket");
    player.WaitForView("Store/SingleItemProductModal");
    player.Tap("Buy");
    SeeRewards();
    EXPECT_EQ(server.Saved("user_items.201.count"), 2);
    EXPECT_FALSE(player.Sees("Free")) << "until its cooldown is over";
    player.SaveScreenshot("store_cooldown");

    player.Tap("Gems");
    player.Tap("100 Gems");
    player.WaitForView("Store/MultiItemProductModal");
    player.Tap("Buy");
    SeeRewards();
    EXPECT_EQ(BankStore::Instance().Points(), 300);
    player.ScrollTo("Products", "Pocket Money");
    player.Tap("Pocket Money");
    // Has to be set before `Watch`, so that the video is still running when the back button is
    // pressed.
    adService.videoSeconds = 3;
    player.Tap("Watch");
    player.WaitFor("Brooms & Sons");
    player.SaveScreenshot("store_video");
    player.PressBack();
    EXPECT_TRUE(player.SeesView("Store/SingleItemProductModal")) << "beneath the video";
    EXPECT_FALSE(player.Sees("You have")) << "nobody owns videos";
    // Pressing back must neither close the dialog beneath the video nor pay out early. The 5 gems
    // come only once the reveal has been seen, which makes 305.
    EXPECT_EQ(BankStore::Instance().Points(), 300);
    SeeRewards();
    EXPECT_EQ(BankStore::Instance().Points(), 305);

    player.Tap("Supplies");
    player.Tap("Attic Chest");
    player.Tap("Buy");
    player.Tap("Yes");
    SeeRewards();
    EXPECT_EQ(server.Saved("resources.1.amount"), 2400);

    player.ScrollTo("Products", "Gold Star");
    player.Tap("Gold Star");
    player.Tap("Buy Several");
    player.Type("Count", "2");
    player.Tap("Buy");
    player.Tap("Yes");
    SeeRewards();
    // The chest cost 20 gems and the two stars 40 together, which leaves 245.
    EXPECT_EQ(BankStore::Instance().Points(), 305 - 20 - 40);

    player.Tap("Offers");
    player.Tap("Starter Bundle");
    player.Tap("Buy");
    SeeRewards();
    // The bundle can be bought once, and then disappears from the offers.
    EXPECT_FALSE(player.Sees("Starter Bundle"));
    player.SaveScreenshot("store_sold_out");
}

TEST_F(StoreLaunch, WhatIsNotForSaleYetSaysWhy) {
    StartNewGame();
    player.Tap("Store");
    player.WaitForView(store);
    player.ScrollTo("Products", "Borrowed Scooter");
    player.Tap("Borrowed Scooter");
    player.Tap("What's Missing?");
    player.WaitForView("Common/PrerequisiteListPopup");
    player.SaveScreenshot("store_locked");
}

TEST_F(StoreLaunch, WhoeverIsShortOfGemsIsLedToAPackOrABundle) {
    StartNewGame({.livingRoom = 2});
    server.ChangePlayer(R"({"bank_account": {"points": 0, "version": 50}})");
    // The change has to reach the game before the shop is used, as the test goes on to tap the
    // balance by its text, `0`.
    Await([] { return BankStore::Instance().Points() == 0; });
    OpenStore();
    player.Tap("Supplies");
    player.WaitFor("Attic Chest");
    player.Tap("0");
    player.Tap("Get More");
    player.WaitFor("Starter Bundle");
    player.Tap("Supplies");
    player.WaitFor("Attic Chest");
    const auto askForMore = [&] {
        player.ScrollTo("Products", "Wren Moves In");
        player.Tap("Wren Moves In");
        player.WaitForView("Store/RazezeItemProductModal");
        player.Tap("Buy");
        player.WaitFor("Not Enough");
        player.Settle();
    };
    askForMore();
    player.SaveScreenshot("store_not_enough_bundle");
    // This first `Buy` belongs to the `Not Enough` view and only opens the offered bundle. The
    // wait below keeps the second tap from hitting the same button again.
    player.Tap("Buy");
    // Buys the bundle that the game offers. It is a random one that contains enough gems.
    Await([&] { return !player.Sees("Not Enough") && player.CanTap("Buy"); });
    player.Tap("Buy");
    // The offered bundle is random, so only a lower limit can be checked. It is 150, the price of
    // `Wren Moves In`.
    Await([] { return BankStore::Instance().Points() >= 150; });
}

TEST_F(StoreLaunch, APartyTakesWhatHasPiledUpInAGrandHouse) {
    StartNewGame({.livingRoom = 5});
    server.ChangePlayer(R"({"resources": {"1": {"amount": 4000}, "2": {"amount": 2000}, "3": {"amount": 900}}})");
    // All three amounts are part of one change, so waiting for the third is enough.
    Await([] { return ResourceStore::Instance().GetDisplayedAmount(3) >= 900; });
    OpenStore();
    player.Tap("Supplies");
    player.WaitFor("Attic Chest");
    player.ScrollTo("Products", "Dinner Party");
    player.SaveScreenshot("store_party");
    // The party is paid with resources and not with gems, so no confirmation follows.
    Buy("Dinner Party", "Store/SingleItemProductModal", false);
    EXPECT_EQ(server.Saved("resources.4.amount"), 25);
    // The party takes 800 of the 900 that were there, and yields the 25 of resource 4 checked
    // above.
    EXPECT_EQ(server.Saved("resources.3.amount"), 100);
}

TEST_F(StoreLaunch, ABundleAHeroAndAnAvatarAreSoldInViewsOfTheirOwn) {
    StartNewGame({.livingRoom = 2});
    server.ChangePlayer(R"({"bank_account": {"points": 1000, "version": 50}})");
    Await([] { return BankStore::Instance().Points() == 1000; });
    OpenStore();
    player.Tap("Starter Bundle");
    player.Tap("Fizzy Drink");
    player.WaitFor("Restores 10 Energy.");
    EXPECT_TRUE(player.Sees("Save $4.99")) << "the bundle that it belongs to";
    // Closes the view of the single item first and then that of the bundle, because `Buy` starts
    // from the list of products.
    Close();
    Close();
    Buy("Starter Bundle", "Store/FullscreenPromoModal", false);
    // The bundle itself contains 1000 gems, which are added to the 1000 from before.
    EXPECT_EQ(BankStore::Instance().Points(), 2000);
    player.Tap("Supplies");
    player.WaitFor("Attic Chest");
    player.ScrollTo("Products", "Wren Moves In");
    player.Tap("Wren Moves In");
    player.WaitForView("Store/RazezeItemProductModal");
    player.Tap("Ability");
    player.WaitFor("Strong Back");
    player.SaveScreenshot("store_hero_talent");
    // A tap beside the explanation of the ability closes it and leaves the hero's view open, which
    // is why one more `Close` follows.
    player.TapAt("Wren");
    player.Settle();
    EXPECT_FALSE(player.Sees("Strong Back"));
    Close();
    Buy("Wren Moves In", "Store/RazezeItemProductModal", true);
    Buy("Hedgehog Portrait", "Store/AvatarProductModal", true);
    // The hero costs 150 and the portrait 50, so 1800 of the 2000 gems remain.
    EXPECT_EQ(BankStore::Instance().Points(), 2000 - 150 - 50);
}

} // namespace
} // namespace Pellory
