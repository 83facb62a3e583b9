/*
 * Covers what the store puts in front of a player: offers that open by themselves and stay on the
 * HUD, links to other games, a promo code, and a quest that ends in a purchase. `Introduce` makes
 * an offer or quest due by changing the player's requirements on the server, and the tests then
 * wait for the game to react.
 */
#include "engine/input/input.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "tests/journeys/launch_fixture.h"
#include "tests/journeys/recording_browser.h"

namespace Pellory {
namespace {

class OfferJourney : public LaunchTest {
protected:
    /// What such a player has heard of is in `data/server/novelties.json`.
    void Introduce(int noveltyId) {
        // Doubled braces come out as single ones, so 924 gives {"user_requirements": {"924":
        // {"requirement_id": 924, "level": 1}}}.
        server.ChangePlayer(
            Format(R"({{"user_requirements": {{"{0}": {{"requirement_id": {0}, "level": 1}}}}}})", noveltyId));
    }
};

TEST_F(OfferJourney, AHighlightAndATimedOfferOpenWhenTheyAreDueAndStayOnTheHudUntilTheyEnd) {
    StartNewGame({.hasOffers = true, .livingRoom = 5});
    EXPECT_FALSE(player.Sees("Highlighted Offer"));
    Introduce(924);
    player.WaitForView("Store/MultiItemProductModal");
    player.SaveScreenshot("offer_highlight");
    player.PressBack();
    EXPECT_TRUE(player.CanTap("Highlighted Offer"));
    EXPECT_FALSE(player.Sees("Limited Offer"));

    Introduce(926);
    player.WaitForView("Store/TimeProgressOfferModal");
    player.SaveScreenshot("offer_timed");
    player.PressBack();
    player.SaveScreenshot("offer_hud");
    player.Tap("Limited Offer");
    player.WaitForView("Store/TimeProgressOfferModal");
    player.PressBack();

    // Taken before the clock moves, as the baseline for what the end of the offer costs. Five more
    // seconds of play follow its disappearance, so a game that kept asking for products would
    // exceed the two extra requests allowed.
    const int refreshes = CountRequests("game/android/get_products/");
    Skip(900);
    Await([&] { return !player.Sees("Limited Offer"); });
    Play(5);
    EXPECT_LE(CountRequests("game/android/get_products/"), refreshes + 2);
    // The end of the timed offer must not take the highlight with it; only the relaunch below
    // does.
    EXPECT_TRUE(player.Sees("Highlighted Offer"));

    Quit();
    Launch();
    AwaitGame();
    Play(5);
    EXPECT_TRUE(player.CanTap("Menu")) << "nothing that costs money opens by itself";
    EXPECT_FALSE(player.Sees("Highlighted Offer"));
}

TEST_F(OfferJourney, MoreGamesLeadToTheirStoreAndAPromoCodeIsCopied) {
    // Declared before the game starts, so that it is in place when the tap on "Play" opens an
    // address.
    RecordingBrowser browser;
    StartNewGame({.livingRoom = 2});
    player.Tap("Menu");
    player.Tap("More Games");
    player.WaitFor("Snail Mail");
    player.SaveScreenshot("offer_more_games");
    player.TapInCell("Snail Mail", "Play");
    Await([&] { return !browser.opened.empty(); });
    EXPECT_EQ(browser.opened, std::vector<std::string>{"https://games.example.com/snail-mail"});
    EXPECT_EQ(CrossPromoStore::Instance().lastCrossPromoIdViewed, 3);
    player.PressBack();

    player.Tap("Story");
    player.Tap("Friends");
    player.Tap("Your Promo Code");
    player.WaitFor("SNAIL-4701");
    player.SaveScreenshot("offer_promo_code");
    player.Tap("Copy");
    AwaitText("Promo code copied!");
    EXPECT_EQ(Input::Clipboard(), "SNAIL-4701");
}

TEST_F(OfferJourney, AStoreQuestLeadsFromTheHudToItsProductAndToItsReward) {
    StartNewGame({.hasDailyQuests = true, .livingRoom = 2});
    Introduce(924);
    player.WaitFor("Shopping List");
    player.SaveScreenshot("offer_store_quest_hud");
    player.Tap("Shopping List");
    player.WaitFor("To the Store");
    player.SaveScreenshot("offer_store_quest");
    player.Tap("To the Store");
    player.WaitFor("Study Pack");
    // The product may be found while the view still moves, so the picture and the tap wait for it
    // to rest.
    player.Settle();
    player.SaveScreenshot("offer_store_quest_product");
    player.Tap("Study Pack");
    player.WaitForView("Store/MultiItemProductModal");
    player.Tap("Buy");
    Await([&] { return CountRequests("game/android/purchase_product/") == 1; });
    player.Settle();
    player.PressBack();
    player.Tap("Shopping List");
    player.WaitFor("Collect");
    player.SaveScreenshot("offer_store_quest_done");
    player.Tap("Collect");
    // Both sides have to agree: the server has saved the exact balance, and the quest has left the
    // HUD.
    Await([&] { return server.Saved("bank_account.points") == Value(230) && !player.Sees("Shopping List"); });
}

} // namespace
} // namespace Pellory
