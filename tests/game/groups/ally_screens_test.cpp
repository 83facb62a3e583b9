/*
 * Plays through searching, hiring and viewing allies, with the test in the role of the server.
 * OpenAllies answers the first search with one ally at a chosen cost and waits until that ally is
 * shown, so Hire can be used only after it. Hire taps the button and hands back the call, which
 * lets each test decide whether it is answered or refused. Several tests answer late or with
 * damaged data to see that the screen keeps what is right.
 */
#include "runtime/json.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

class AllyScreensTest : public JourneyTest {
protected:
    void SetUp() override {
        JourneyTest::SetUp();
        ReceiveConfig(R"({"unfolding_overrides": {"ALLY": 1}})");
        // This pays for each price that is offered below, up to 1400. One test lowers it to 10.
        Receive(R"({"resources": {"2": {"resource_type": 2, "amount": 1500}}})");
    }

    /// Returns an ally: Otto, who lives with a player whose name contains markup.
    static DictionaryRef Ally(int cost, int previousCost = 0) {
        return {
            {"user_id", 7}, {"username", "<b>Fern"}, {"ally_id", 2}, {"cost", cost}, {"previous_cost", previousCost}};
    }
    static std::string Answer(const DictionaryRef& updatedAlly) {
        return Json::Write(DictionaryRef{{"updated_ally", updatedAlly}});
    }
    // The refusal brings the ally with the new cost, from which the dialog takes its next offer.
    static DictionaryRef PriceMismatch(int cost) {
        return {{"code", "ally_price_mismatch"}, {"data", DictionaryRef{{"updated_ally", Ally(cost)}}}};
    }

    void OpenAllies(int cost) {
        Present({"Social/AllyDialog", "dialog"});
        TakeCall("game/ally/search_allies/").Answer(Json::Write(DictionaryRef{{"allies", ListRef{Ally(cost)}}}));
        player.WaitFor("From <b>Fern");
    }

    // The expected cost is the price that the player was shown, so a test proves with it which
    // price was agreed to.
    SentCall Hire(int expectedCost) {
        player.Tap("Hire");
        return ExpectCall("game/ally/buy_ally/",
                          {{"ally_user_id", 7}, {"ally_id", 2}, {"expected_cost", expectedCost}});
    }
};

TEST_F(AllyScreensTest, APriceIsReadWhateverStandsBetweenItsDigits) {
    OpenAllies(1000);
    // Text without a digit gives no price to search with, and the popup appears instead of a
    // search.
    player.Type("Highest Price", "none");
    player.PressEnter();
    player.WaitFor("There's no such thing as a free ally");
    player.Tap("Okay");
    // The spaces are dropped, which gives 1200000, and the field then shows it with commas.
    player.Type("Highest Price", "1 200 000");
    player.PressEnter();
    // This call is left open on purpose, so that its answer can arrive after that of the next
    // search.
    const SentCall earlier = ExpectCall("game/ally/search_allies/", {{"max_cost", 1'200'000}, {"min_cost", 0}});
    player.WaitFor("1,200,000");
    player.Type("Lowest Price", "5000");
    player.PressEnter();
    ExpectCall("game/ally/search_allies/", {{"max_cost", 1'200'000}, {"min_cost", 5000}}).Answer(R"({"allies": []})");
    // The answer to the older search must not replace the empty result of the newer one.
    earlier.Answer(Json::Write(DictionaryRef{{"allies", ListRef{Ally(1000)}}}));
    player.WaitFor("No Razezes found. Enter another price or another player's name.");

    // 4999 is just below the lowest price of 5000 that is still set.
    player.Type("Highest Price", "4999");
    player.PressEnter();
    player.WaitFor("Min value should be less than max value");
}

TEST_F(AllyScreensTest, WhatWasFoundStaysUntilAnotherSearchHasAnAnswer) {
    OpenAllies(1000);
    player.Tap("Search Again");
    EXPECT_TRUE(player.Sees("From <b>Fern"));
    TakeCall("game/ally/search_allies/").Refuse("Everybody is out");
    player.WaitFor("Everybody is out");
    player.Tap("Okay");
    EXPECT_TRUE(player.Sees("From <b>Fern"));

    player.Tap("Search Again");
    // The player changes to the other kind of search while a price search is under way, so its
    // empty answer has to be dropped.
    player.Tap("By Player");
    TakeCall("game/ally/search_allies/").Answer(R"({"allies": []})");
    player.Settle();
    EXPECT_TRUE(player.Sees("From <b>Fern")) << "the prices are not what is looked for now";
}

TEST_F(AllyScreensTest, APriceThatHasChangedIsAskedAboutOrAnnounced) {
    OpenAllies(1000);
    Hire(1000).Refuse("Too late", PriceMismatch(1250));
    player.WaitFor("Hire ally?");
    // The button in the question sends the new price, 1250. A second change leads to a second
    // question.
    Hire(1250).Refuse("Too late", PriceMismatch(1400));
    player.WaitFor("Hire ally?");
    // The previous cost of 1100 is what was paid. It is below the agreed 1400, so it is announced;
    // 1500 is only the ally's cost from now on.
    Hire(1400).Answer(Answer(Ally(1500, 1100)));
    player.WaitFor("Got it");
    EXPECT_TRUE(player.Sees("Due to lack of interest you hired Otto at a reduced price of 1,100 Snacks"));
}

TEST_F(AllyScreensTest, PlayersAreToldWhenTheyCannotAffordAnAlly) {
    OpenAllies(1000);
    Hire(1000).Refuse("Not enough Snacks", {{"code", "insufficient_resources"}});
    player.WaitFor("Not enough Snacks");
    player.Tap("Okay");
    // The code is a list and the data a string. The message still has to be shown.
    Hire(1000).Refuse("Something else", {{"code", ListRef{}}, {"data", "garbled"}});
    player.WaitFor("Something else");
    player.Tap("Okay");
    Receive(R"({"resources": {"2": {"resource_type": 2, "amount": 10}}})");
    player.Tap("Hire");
    EXPECT_FALSE(player.CanTap("Hire")) << "a popup says how to get more";
}

TEST_F(AllyScreensTest, AnAllyShowsWhoHasHiredThemUnlessThatIsThePlayer) {
    OpenAllies(1000);
    for (const auto& [ownerId, isShown] : {std::pair(9, true), {playerId, false}}) {
        const DictionaryRef hired = Ally(1000);
        hired["owner"] = DictionaryRef{{"user_id", ownerId}, {"username", "Basil"}};
        // The owner arrives as a push, without another search.
        Receive({{"allies", ListRef{hired}}});
        player.Settle();
        EXPECT_EQ(player.Sees("Works for Basil"), isShown);
        player.Tap("From <b>Fern");
        player.WaitForView("Social/AllyDetailPopup");
        // The text is counted twice because the list behind the popup shows it too.
        EXPECT_EQ(std::ranges::count(player.ShownTexts(), "Works for Basil"), isShown ? 2 : 0);
        player.PressBack();
    }
}

TEST_F(AllyScreensTest, NewsWithoutAProfitShowsNone) {
    Receive(R"({"notices_map": {"2": [{"id": 1, "type": 5, "category": 2,
                                      "data": {"ally_id": 1, "owner_user_id": 7, "owner_username": "Fern"}}]}})");
    OpenAllies(1000);
    player.Tap("Activity");
    player.WaitFor("Hired by Fern");
    EXPECT_FALSE(player.Sees("-1"));
}

TEST_F(AllyScreensTest, AnAllyThatTheTablesLackCanStillBeSeen) {
    Present({"Social/AllyDialog", "dialog"});
    const DictionaryRef stranger = Ally(1000);
    stranger["ally_id"] = 987654;
    // The null has to be skipped, and the ally behind it still listed.
    TakeCall("game/ally/search_allies/").Answer(Json::Write(DictionaryRef{{"allies", ListRef{nullptr, stranger}}}));
    player.WaitFor("Ally");
    player.Tap("From <b>Fern");
    player.WaitFor("Add Friend");
    player.PressBack();

    player.Type("Highest Price", "0");
    // Leaving the field and tapping the button could each complain about the price of 0. One tap
    // on Okay has to be enough.
    player.Tap("Search Again");
    player.WaitFor("Okay");
    player.Tap("Okay");
    EXPECT_FALSE(player.Sees("Okay"));
    CloseAllViews();
    // The unknown ally may cause errors of these two kinds, but no others.
    for (const std::string& error : log.TakeErrors())
        EXPECT_THAT(error, testing::ContainsRegex("Missing Hero|the widget data has no"));
}

} // namespace
} // namespace Pellory
