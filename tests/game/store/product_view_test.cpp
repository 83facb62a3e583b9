/*
 * Opens the screens that sell a product, presses their buttons, and checks both what the player
 * reads and which purchase calls are sent. ProductViewTest puts one product on sale with Stock and
 * shows it with Open, and EverySeller repeats the same steps on three screens. A purchase call
 * stays pending until the test answers or refuses it, so a test can press again in the meantime.
 * Where nothing may be sent, the test looks for the purchase call among the untaken ones.
 */
#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/records/user_counter_unit.h"
#include "game/realm/ui/march/insufficient_march_slot_populator.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/insufficient_resources_populator.h"
#include "game/store/ui/product_widget_data_factory.h"
#include "game/store/ui/products_view_populator_base.h"
#include "game/store/ui/ui_store_service.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

constexpr const char* purchaseCall = "game/purchase/buy_local_store_product/";
// Holds the members of a product without the braces around them, so that Stock can add more.
constexpr const char* drinks = R"("product_id": "drinks", "product_name": "Fizzy Drinks",
    "reward_descriptions": [{"reward_type": 3, "reward_asset_id": 301, "min_count": 5, "max_count": 5}])";

class ProductViewTest : public JourneyTest {
protected:
    // Both ways of buying are switched on, and the player has 100 gems. The tests count on this
    // amount, for instance when it limits how many can be bought at 30 each.
    void SetUp() override {
        JourneyTest::SetUp();
        ReceiveGameState("{}");
        ReceiveConfig(R"({"store_points_purchases_enabled": true, "store_iap_purchases_enabled": true})");
        Receive(Answers::Points(100));
    }

    // Replaces all local products with this one. `members` must begin with a comma if it is not
    // empty. Called again while a view is open, it changes the product under that view.
    void Stock(const std::string& members, const std::string& product = drinks) {
        Receive(R"({"local_products": [{)" + product + members + "}]}");
    }

    void Open(const std::string& productId = "drinks", bool fadeInBuyButton = false) {
        const auto adapter = StoreService::GetViewAdapterForProduct(productId);
        Present(UIStoreService::GetProductContentsViewLayerPair(adapter),
                ProductsViewPopulatorBase::BuildArgs(adapter, fadeInBuyButton));
    }

    static std::string In(int seconds) { return ToText(Now() + seconds); }
};

TEST_F(ProductViewTest, SellsSeveralForGemsAndShowsWhatTheyGave) {
    Stock(R"(, "costs": [{"cost_type": 1, "cost_id": 1, "amount": 30}])");
    Open();
    player.SaveScreenshot("product_view");
    player.Tap("Buy Several");
    player.WaitForView("Store/BuyMoreModal");
    // An empty or negative count is taken as 1, which costs 30. A count that is too high is cut to
    // what the player can pay: 100 gems buy 3 at 30, so the price shown is 90.
    for (const auto& [typed, price] : {std::pair("2", "60"), {"", "30"}, {"-4", "30"}, {"999999999", "90"}}) {
        player.Type("Count", typed);
        EXPECT_TRUE(player.Sees(price)) << typed;
    }
    player.Type("Count", "2");
    // Empties the field and then types 3. If the field filled itself with a 1 as soon as it was
    // empty, the result would be 13.
    player.input.PressKey(Key::Backspace);
    player.Settle();
    player.input.Type("3");
    player.Settle();
    EXPECT_TRUE(player.Sees("90")) << "three, and not thirteen";
    // Three is the most that 100 gems can buy. Less then brings the count to 2, which is what the
    // call must carry.
    EXPECT_FALSE(player.CanTap("More"));
    player.Tap("Less");
    player.Tap("Buy");
    player.Tap("Yes");
    // Presses where the button is while the purchase is still pending.
    player.TapAt("Buy");
    const SentCall call = TakeCall(purchaseCall);
    EXPECT_EQ(call.Field("product_count"), "2");
    // TakeCall has already removed the first call, so a count of 0 proves that the second press
    // sent nothing.
    EXPECT_EQ(std::ranges::count(UntakenCalls(), purchaseCall), 0);
    // Two purchases of 5 make 10. After this answer both views must close by themselves and make
    // way for the reward.
    call.Answer(R"({"collected_rewards": [{"reward_type": 3, "reward_id": 301, "amount": 10}]})");
    player.Settle();
    EXPECT_FALSE(player.SeesView("Store/SingleItemProductModal") || player.SeesView("Store/BuyMoreModal"));
    player.WaitFor("Tap to continue");
}

TEST_F(ProductViewTest, TellsOnlyOfWhatThePlayerIsMeantToSee) {
    // A cost of 0 needs no confirmation: the call is sent right after Buy.
    Stock(R"(, "costs": [{"cost_type": 1, "cost_id": 1, "amount": 0}], "reward_reveal_type": 100)");
    Open();
    player.Tap("Buy");
    // The answer brings a reward and a requirement that has changed. The player must be told of
    // the reward, but not of the requirement, not even some seconds later.
    TakeCall(purchaseCall).Answer(R"({"collected_rewards": [{"reward_type": 3, "reward_id": 301, "amount": 5}],
        "user_requirements": {"900": {"requirement_id": 900, "level": 1}}})");
    player.WaitFor("You got 5 Fizzy Drink.");
    RunSeconds(5);
    EXPECT_FALSE(player.Sees("You got 1 Moving In."));
}

TEST_F(ProductViewTest, SaysWhatKeepsThePlayerFromBuying) {
    // Each case adds one obstacle to the same product: the limit is reached, the offer is long
    // over, a cooldown is running, or a requirement is not met. Each must give its own message.
    const std::pair<std::string, const char*> cases[] = {
        {R"(, "promo_purchase_count": 1, "promo_max_purchase_count": 1)",
         "You've reached the limit, so you can't buy this again."},
        {R"(, "promo_end_date": 5)", "This offer has ended."},
        {R"(, "promo_purchase_cooldown_seconds": 60, "promo_purchase_cooldown_end_date": )" + In(600),
         "You can't buy this again yet. Please come back later."},
        {R"(, "purchase_requirements": {"requirements": {"ge": ["101", 1]}})",
         "You can't buy this yet. Tap “What's Missing?” to see why."},
    };
    for (const auto& [members, message] : cases) {
        Stock(members);
        Open();
        player.Tap("Buy");
        EXPECT_TRUE(player.Sees(message)) << message;
        CloseAllViews();
        player.Advance(5);
    }
    // No case takes a purchase call, so one check at the end covers them all.
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(purchaseCall)));
}

TEST_F(ProductViewTest, AnOfferThatEndsOnTheScreenCannotBeBought) {
    // The offer must end on the screen whether it has a start date in the past or none at all.
    for (const char* start : {"1", "null"}) {
        Stock(
            Format(R"(, "promo_start_date": {0}, "promo_end_date": {1}, "style": {{"should_show_promo_timer": true}})",
                   start, In(5)));
        Open();
        // Runs 2 seconds past the end with the view open. No new answer arrives, so the view has
        // to notice by the clock.
        player.Advance(7);
        EXPECT_TRUE(player.Sees("Over")) << start;
        player.Tap("Buy");
        EXPECT_TRUE(player.Sees("This offer has ended."));
        // Both rounds look for the same message. The view is closed and some time passes, so that
        // a message left from the first round can't pass for the second.
        CloseAllViews();
        player.Advance(5);
    }
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(purchaseCall)));
}

TEST_F(ProductViewTest, ExplainsTheCostThatIsLacking) {
    // The player has the 30 gems but none of item 701. The popup must explain the cost that is
    // lacking and not simply the first in the list.
    Stock(
        R"(, "costs": [{"cost_type": 1, "cost_id": 1, "amount": 30}, {"cost_type": 3, "cost_id": 701, "amount": 2}])");
    Open();
    player.Tap("Buy");
    player.WaitForView("Common/CostDetailPopup");
    EXPECT_TRUE(player.Sees("Not Enough Furniture Polish"));
}

TEST_F(ProductViewTest, ABuyButtonThatFadesInIsReadyOnceTheViewHasBeenSeen) {
    // Runs once with a plain product and once as a timed progression promotion, because the button
    // must behave the same for both.
    for (const char* members : {"", R"(, "style": {"is_timed_progression_promo": true})"}) {
        Stock(members);
        Open("drinks", true);
        player.Tap("Buy");
        EXPECT_TRUE(player.Sees("This offer is still loading. Try again in a moment.")) << members;
        // Covers the view with another and comes back. After that the button must work without any
        // further wait.
        Present({"Kit/GalleryPopup", "modal"});
        player.PressBack();
        player.Tap("Buy");
        const SentCall refused = TakeCall(purchaseCall);
        // Presses again while the first call is pending. This must not send a second one.
        player.TapAt("Buy");
        EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(purchaseCall)));
        refused.Refuse("Too late");
        player.WaitFor("Too late");
        player.Tap("Okay");
        // Buys again after the refusal to show that the button is released once a call has failed.
        player.Tap("Buy");
        TakeCall(purchaseCall).Refuse("Still too late");
        player.WaitFor("Still too late");
        player.Tap("Okay");
        CloseAllViews();
        player.Advance(5);
    }
}

TEST_F(ProductViewTest, FollowsItsProductWhileItIsOpen) {
    Stock(R"(, "costs": [{"cost_type": 1, "cost_id": 1, "amount": 30}])");
    Open();
    // Changes the price and the description without opening the view again. The open view must
    // show both.
    Stock(R"(, "costs": [{"cost_type": 1, "cost_id": 1, "amount": 70}], "product_description": "Now with more fizz.")");
    EXPECT_TRUE(player.Sees("70") && player.Sees("Now with more fizz."));
    // Withdraws the product under the open view. Buy must then explain this and not act on the old
    // details.
    Receive(R"({"local_products": []})");
    player.Tap("Buy");
    EXPECT_TRUE(player.Sees("The Store doesn't sell this any more."));
}

/// Runs each test on three screens that can sell the same product. Its price is 30 gems at first.
class EverySeller : public ProductViewTest {
protected:
    void SetUp() override {
        ProductViewTest::SetUp();
        // Nine of item 101 cover the prices of 2 and 5 tokens that the tests ask for.
        const Ref<UserCounterUnit> held = New<UserCounterUnit>();
        held->count = 9;
        ItemStore::Instance().userItems.Put(101, held);
    }

    // Takes the inside of the cost list, so several costs can be joined with commas. The 500 gems
    // that the product gives are the amount that the "not enough" screen is opened for.
    void Charge(const std::string& costs) {
        Stock(Format(R"(, "costs": [{0}])", costs), R"("product_id": "drinks", "product_name": "Scooter and Gems",
            "reward_descriptions": [{"reward_type": 6, "reward_asset_id": 903, "min_count": 1, "max_count": 1},
                                    {"reward_type": 1, "reward_asset_id": 1, "min_count": 500, "max_count": 500}])");
    }

    /// Opens one screen after the other, and runs `sell` on each. The price is 30 gems again each time.
    void OnEachScreen(const std::function<void()>& sell) {
        const std::pair<const char*, std::function<void()>> screens[] = {
            {"product view", [&] { Open(); }},
            {"perk for sale",
             [&] {
                 Present({"Realm/InsufficientMarchSlotPopup", "modal"},
                         InsufficientMarchSlotPopulator::BuildArgs(false, true));
             }},
            {"not enough",
             [&] {
                 Present(PelloryViewConstants::Instance().viewInsufficientResourcesPopup,
                         InsufficientResourcesPopulator::BuildArgs(New<Reward>(RewardType::PREMIUM, 1, 500)));
             }},
        };
        for (const auto& [name, open] : screens) {
            // Names the screen in each failure, since the same checks run on all three.
            SCOPED_TRACE(name);
            // Has to come before the screen opens, because the screen before may have left another
            // price behind.
            Charge(gems);
            open();
            sell();
            CloseAllViews();
            player.Advance(5);
        }
    }

    static constexpr const char* gems = R"({"cost_type": 1, "cost_id": 1, "amount": 30})";
};

TEST_F(EverySeller, AsksAgainForAsLongAsThePriceIsNotTheOneShown) {
    struct Case {
        std::string before;
        std::string after;
        std::vector<const char*> shown;
    };
    // Builds a cost in item 101, of which the player holds 9.
    const auto tokens = [](int amount) {
        return Format(R"({{"cost_type": 3, "cost_id": 101, "amount": {0}}})", amount);
    };
    // Covers a changed amount, a change in the second of two costs, and a change to another kind
    // of cost. The new prices are all within reach, so a question that is asked again can't be
    // mistaken for a lack of funds. The parentheses make a string first, because `gems` is a plain
    // pointer to which a literal can't be added.
    const Case cases[] = {
        {gems, R"({"cost_type": 1, "cost_id": 1, "amount": 70})", {"70"}},
        {gems + (", " + tokens(2)), gems + (", " + tokens(5)), {"30", "5"}},
        {gems, tokens(5), {"5"}},
    };
    OnEachScreen([&] {
        for (const auto& [before, after, shown] : cases) {
            Charge(before);
            player.Tap("Buy");
            player.WaitFor("Yes");
            // Changes the price while the question is open, so the player's first Yes is for a
            // price that no longer holds.
            Charge(after);
            player.Tap("Yes");
            player.Settle();
            // That Yes must send nothing. The question has to come again with the new amounts, and
            // only the Yes to that one buys.
            EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(purchaseCall))) << after;
            for (const char* amount : shown)
                player.WaitFor(amount);
            player.SaveScreenshot("price_changed");
            player.Tap("Yes");
            // Refuses the purchase, so that the next case starts with nothing bought.
            TakeCall(purchaseCall).Refuse("Sold out");
            player.WaitFor("Sold out");
            player.Tap("Okay");
        }
    });
}

TEST_F(EverySeller, GivesWhatCostsAVideoForWatchingOne) {
    OnEachScreen([&] {
        Charge(R"({"cost_type": 300, "cost_id": 1, "amount": 1})");
        // The label differs between the screens, so the test uses whichever button it finds.
        const char* button = player.CanTap("Watch") ? "Watch" : "Buy";
        // A video that is closed early must not lead to a purchase. The same button then has to
        // work again for a video that is watched to the end.
        adService.viewing = AdService::Viewing::ClosedEarly;
        player.Tap(button);
        player.WaitFor("Okay");
        player.Tap("Okay");
        EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(purchaseCall)));
        adService.viewing = AdService::Viewing::Watched;
        player.Advance(1);
        player.Tap(button);
        player.Advance(1);
        TakeCall(purchaseCall).Answer("{}");
        // Two videos were started on this screen, one closed early and one watched. The list is
        // cleared because the next screen shares the service and counts from zero.
        EXPECT_EQ(adService.shownPlacements.size(), 2);
        adService.shownPlacements.clear();
    });
    // Ignores the errors of the calls that send metrics, because the test doesn't answer these calls.
    log.TakeErrors();
}

TEST_F(ProductViewTest, AStyleOfTheWrongKindIsLoggedAndCountsAsMissing) {
    struct Case {
        const char* style;
        const char* text;
        const char* subText;
        // Is 0 unless a row says otherwise, so the rows with a valid style leave it out.
        size_t errors = 0;
    };
    // A tag text alone gets "Value" below it, or "OFF" if the style asks for that. The macaron's
    // own texts win over the tag. In the last row three members have the wrong kind, so each is
    // logged and the texts stay empty.
    const Case cases[] = {
        {"{}", "", ""},
        {R"({"promo_tag_text": "3x"})", "3x", "Value"},
        {R"({"promo_tag_text": "30%", "show_macaron_off_text": true})", "30%", "OFF"},
        {R"({"promo_tag_text": "3x", "macaron_text": "New", "macaron_sub_text": "Today"})", "New", "Today"},
        {R"({"macaron_text": 5, "is_vip": "yes", "fullscreen_background": []})", "", "", 3}};
    for (const auto& [style, text, subText, errors] : cases) {
        Stock(std::string(R"(, "style": )") + style);
        // Discards what was logged while the product was received, so that the count below covers
        // just the call that fills the data.
        log.TakeErrors();
        const DictionaryRef data;
        ProductWidgetDataFactory::PopulateProductDetails(data,
                                                         *StoreStore::Instance().localStoreProductDetails.At("drinks"));
        EXPECT_EQ(data.At("macaron_text"), text) << style;
        EXPECT_EQ(data.At("macaron_sub_text"), subText) << style;
        // Looks at the first character of the expected text: an empty text means that no macaron
        // may be shown.
        EXPECT_EQ(data.At("has_macaron").As<bool>(), *text != 0) << style;
        EXPECT_EQ(log.TakeErrors().size(), errors) << style;
    }
}

} // namespace
} // namespace Pellory
