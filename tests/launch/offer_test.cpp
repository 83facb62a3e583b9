/*
 * Plays with store offers, a promo code and store quests as a player would, against the local test
 * server. Each test starts a new game, changes the player's data on the server, and then waits for
 * the view or text that this must bring up before it taps on. The outcome is read from the screen
 * and, for purchases and rewards, from the balance or the request count on the server. The steps
 * of a test build on each other, so their order matters.
 */
#include "engine/input/input.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

class OfferLaunch : public LaunchTest {
protected:
    /// Marks a novelty as introduced. The ids are those in `data/server/novelties.json`.
    void Introduce(int noveltyId) {
        // Doubled braces stand for literal ones, and {0} is filled in twice. For 924 the server
        // gets {"user_requirements": {"924": {"requirement_id": 924, "level": 1}}}.
        server.ChangePlayer(
            Format(R"({{"user_requirements": {{"{0}": {{"requirement_id": {0}, "level": 1}}}}}})", noveltyId));
    }
};

TEST_F(OfferLaunch, AHighlightAndATimedOfferOpenWhenTheyAreDueAndStayInTheTrayUntilTheyEnd) {
    StartNewGame({.hasOffers = true, .livingRoom = 5});
    Introduce(924);
    player.WaitForView("Store/MultiItemProductModal");
    player.SaveScreenshot("offer_highlight");
    player.PressBack();
    player.Tap("What's On");
    // Only the highlight has been introduced so far, so the tray must not show the timed offer
    // yet.
    EXPECT_TRUE(player.CanTap("Special Offer"));
    EXPECT_FALSE(player.Sees("Limited Offer"));

    Introduce(926);
    player.WaitForView("Store/TimeProgressOfferModal");
    player.SaveScreenshot("offer_timed");
    player.PressBack();
    player.SaveScreenshot("offer_events");
    player.Tap("Limited Offer");
    player.WaitForView("Store/TimeProgressOfferModal");
    player.PressBack();
    player.Tap("What's On");

    // Counted before time is skipped, so that the limit covers only what the end of the offer
    // causes. With 4 requests here, at most 6 are accepted below.
    const int refreshes = CountRequests("game/android/get_products/");
    Skip(900);
    Await([&] { return !player.Sees("Limited Offer"); });
    // Gives a client that keeps asking for products the time to show it in the count.
    Play(5);
    EXPECT_LE(CountRequests("game/android/get_products/"), refreshes + 2);
    EXPECT_TRUE(player.Sees("Special Offer"));

    Quit();
    Launch();
    AwaitGame();
    Play(5);
    EXPECT_TRUE(player.CanTap("Menu")) << "nothing that costs money opens by itself";
}

TEST_F(OfferLaunch, ATimedOfferIsTakenAndGoes) {
    StartNewGame({.hasOffers = true, .livingRoom = 5});
    Introduce(926);
    player.WaitForView("Store/TimeProgressOfferModal");
    // Waits until the buy button works. In a view that has opened by itself, it can't be tapped in the first seconds.
    Play(3);
    player.Tap("Buy");
    // The server's balance shows that the purchase has gone through, whatever the screen shows at
    // this moment.
    Await([&] { return server.Saved("bank_account.points") == Value(950); });
    player.Settle();
    player.SaveScreenshot("offer_timed_taken");
    // The loop copes with any number of reward screens, including none.
    while (player.CanTap("Continue"))
        player.Tap("Continue");
    player.Tap("What's On");
    player.Settle();
    EXPECT_FALSE(player.Sees("Limited Offer"));
}

TEST_F(OfferLaunch, APromoCodeIsCopied) {
    StartNewGame({.livingRoom = 2});
    server.ChangePlayer(R"({"incoming_cross_promo_campaign": {"campaign_id": 1, "redeemed": false, "linked": false}})");
    player.Tap("Menu");
    player.Tap("Story");
    player.Tap("Friends");
    player.Tap("Your Promo Code");
    player.WaitFor("SNAIL-4701");
    player.SaveScreenshot("offer_promo_code");
    player.Tap("Copy");
    AwaitText("Promo code copied!");
    EXPECT_EQ(Input::Clipboard(), "SNAIL-4701");
}

TEST_F(OfferLaunch, AStoreQuestLeadsFromTheHudToItsProductAndToItsReward) {
    StartNewGame({.hasDailyQuests = true, .livingRoom = 2});
    Introduce(924);
    player.Tap("What's On");
    player.WaitFor("Shopping List");
    player.SaveScreenshot("offer_store_quest_events");
    player.Tap("Shopping List");
    player.WaitFor("Go to Store");
    player.SaveScreenshot("offer_store_quest");
    player.Tap("Go to Store");
    player.WaitFor("Research Pack");
    player.Settle();
    player.SaveScreenshot("offer_store_quest_product");
    player.Tap("Research Pack");
    player.WaitForView("Store/MultiItemProductModal");
    player.Tap("Buy");
    player.WaitFor("You Got");
    EXPECT_EQ(CountRequests("game/android/purchase_product/"), 1);
    player.Tap("Continue");
    player.Settle();
    player.PressBack();
    player.Tap("What's On");
    player.Tap("Shopping List");
    player.WaitFor("Collect");
    EXPECT_FALSE(player.Sees("Go to Store")) << "there is nothing left to buy";
    player.SaveScreenshot("offer_store_quest_done");
    player.Tap("Collect");
    // The reward and the disappearance of the quest may come in either order, so both are awaited
    // together.
    Await([&] { return server.Saved("bank_account.points") == Value(230) && !player.Sees("Shopping List"); });
}

TEST_F(OfferLaunch, AStoreQuestForSuppliesLeadsToThem) {
    StartNewGame({.livingRoom = 2});
    Introduce(924);
    player.Tap("Store");
    player.ScrollTo("Products", "Regular Customer");
    player.TapInCell("Regular Customer", "Start");
    player.WaitFor("Go to Store");
    player.Tap("Go to Store");
    player.WaitFor("Speedups");
    EXPECT_TRUE(player.SeesView("Store/StoreDialog"));
}

TEST_F(OfferLaunch, ARewardOfTheStoreStaysInSightWhileAnotherQuestRuns) {
    StartNewGame({.hasDailyQuests = true, .livingRoom = 2});
    Introduce(924);
    // The server must already hold this quest instance before the other quest starts. Otherwise
    // the test wouldn't show two quests side by side.
    Await([&] { return !server.Saved("story_quests.instances.2").IsNull(); });
    server.Perform(1, "game/quests/start_story_quest/", {{"entity_type", "USER"}, {"entity_id", 1}, {"quest_id", 5}});
    Play(2);
    server.ChangePlayer(R"({"story_quests": {"stage_instance_progressions": {"3": {"5011":
        {"stage_instance_id": 3, "task_id": 5011, "amount": 2, "row_version": 1}}}}})");
    AwaitText("Shopping");
    // Looks once a second, because a single look could miss a moment in which the other quest
    // takes the place of the reward. The number in a failure tells when that was.
    for (int second = 0; second < 12; ++second) {
        EXPECT_TRUE(player.Sees("Shopping Done")) << second;
        Play(1);
    }
}

} // namespace
} // namespace Pellory
