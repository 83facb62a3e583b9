/*
 * Opens the store screen in a simulated game and checks what a player sees as products, gems, time
 * and links change. Stock sends a whole catalogue as the server would, Open presents the dialog,
 * and player scrolls, taps and looks for texts. Either may come first, since the screen follows
 * StoreStore while it is open. Only the row layout test works without the screen, by calling
 * ProductCellFactory directly.
 */
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/store_view_populator.h"
#include "runtime/json.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

namespace Pellory {
namespace {

using testing::ElementsAre;

class StoreScreenTest : public JourneyTest {
protected:
    // A fragment without outer braces, to be placed inside an object. Gifts and Games share tab 1,
    // with Games on top because of its lower sort_rank, and Tools has tab 3 to itself.
    static constexpr const char* categories =
        R"("sorting_categories": [{"sorting_category": 1, "display_tab": 1, "sort_rank": 2, "category_name": "Gifts"},
                                  {"sorting_category": 2, "display_tab": 1, "sort_rank": 1, "category_name": "Games"},
                                  {"sorting_category": 3, "display_tab": 3, "sort_rank": 1, "category_name": "Tools"}])";

    /// Returns a product that contains two speed-up items and costs gems.
    static std::string Local(const std::string& name, const std::string& members) {
        // The members are pasted in as raw JSON after a comma, so they must hold at least one
        // member. The name is not escaped.
        return R"({"product_id": ")" + name + R"(", "product_name": ")" + name +
               R"(", "costs": [{"cost_type": 1, "amount": 5}],
            "reward_descriptions": [{"reward_type": 3, "reward_asset_id": 101, "min_count": 2, "max_count": 2}], )" +
               members + "}";
    }

    // Both product lists are sent every time, even when empty, so each call replaces the stock and
    // Stock({}) clears the store.
    void Stock(const std::vector<std::string>& local, const std::string& iap = "") {
        Receive(
            Format(R"({{{0}, "local_products": [{1}], "iap_products": [{2}]}})", categories, Join(local, ","), iap));
        player.Settle();
    }

    Handle<ViewController> Open(const ListRef& args = {}) { return Present({"Store/StoreDialog", "dialog"}, args); }
};

TEST_F(StoreScreenTest, RowsHoldWhatTheStylesOfTheirProductsLeaveRoomFor) {
    struct Case {
        std::vector<const char*> styles;
        /// For each product, the layout of the line of cells in which it is shown. A star marks the first product of a
        /// line.
        std::vector<std::string> rows;
    };
    // A line has three cells unless a style says otherwise. In the second case a product of size 2
    // leaves one cell, too few for the next of size 2, which starts a new line and shares it with
    // the third. In the third case a different cells_per_row forces a new line, where 1 and 3 fill
    // the 4 cells. A product wider than the line, such as size 5, gets one to itself.
    const Case cases[] = {
        {{"{}", "{}", "{}", "{}"}, {"*1_1_1", "1_1_1", "1_1_1", "*1_1_1"}},
        {{R"({"cell_size": 2})", R"({"cell_size": "2"})", "{}"}, {"*2_1", "*2_1", "2_1"}},
        {{"{}", R"({"cells_per_row": 4})", R"({"cells_per_row": 4, "cell_size": 3})"}, {"*1_1_1", "*1_3", "1_3"}},
        {{R"({"cell_size": 5})", "{}"}, {"*5", "*1_1_1"}},
    };
    for (const auto& [styles, rows] : cases) {
        std::vector<Ref<AbstractPromoProductDetails>> products;
        const ListRef cells;
        for (const char* style : styles) {
            products.push_back(New<LocalStoreProductDetails>());
            products.back()->style = Json::Parse(style).AsDictionary();
            cells.Add(DictionaryRef());
        }
        // Writes its result into the cells, which must therefore match the products one to one.
        ProductCellFactory::LayOutRows(products, cells);
        std::vector<std::string> found;
        // The cells share the prefix product_row_, so only the layout after it is compared.
        for (const Value& cell : cells)
            found.push_back((cell.Get("starts_row").As<bool>() ? "*" : "") +
                            cell.Get("cell_identifier").AsText().substr(strlen("product_row_")));
        EXPECT_EQ(found, rows);
    }
}

TEST_F(StoreScreenTest, AProductThatCannotBeShownCostsOnlyItself) {
    appStore.unlisted = {"unlisted"};
    Open();
    // Drum names a category that does not exist and the app store does not list Ghost, so both
    // stay hidden. Wide, Odd and Empty have unusable styles or lack costs and rewards, but must
    // still appear.
    Stock(
        {Local("Kite", R"("sorting_category": 1)"), Local("Drum", R"("sorting_category": 99)"),
         Local("Wide", R"("sorting_category": 1, "style": {"cell_size": 7})"),
         Local("Odd", R"("sorting_category": 2, "style": {"cell_size": "two", "no_badge": 3, "rewards_list": "none"})"),
         R"({"product_id": "Empty", "product_name": "Empty", "sorting_category": 1, "sorting_index": 1})"},
        R"({"product_id": "unlisted", "product_name": "Ghost", "sorting_category": 1})");
    // Starts with Odd because Games lies above Gifts. The hidden products are looked for at every
    // stop, since only part of the list is in view at a time.
    for (const char* name : {"Odd", "Kite", "Wide", "Empty"}) {
        player.ScrollTo("Products", name);
        EXPECT_FALSE(player.Sees("Ghost") || player.Sees("Drum"));
    }
    player.SaveScreenshot("store_odd_products");
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(StoreScreenTest, AProductMayChooseItsCellAndKnowsAboveWhichRowItLies) {
    const Handle<ViewController> store = Open();
    // The style of Kite picks a cell that has room for the description.
    Stock({Local("Kite", R"("sorting_category": 1, "product_description": "Flies by itself",
                            "style": {"sub_cell_identifier": "product_item_size_2"})"),
           Local("Drum", R"("sorting_category": 2)")});
    EXPECT_TRUE(player.Sees("Flies by itself"));
    std::vector<std::string> rows;
    for (const Value& cell : store->GetComponent<StoreViewPopulator>()->GetData().At("detail").AsList()) {
        if (!cell.Get("row_number").IsNull())
            rows.push_back(Format("{0} {1}", cell.Get("name_text"), cell.Get("row_number")));
    }
    // Drum comes first, though stocked second, because Games ranks before Gifts. The numbers are
    // not positions among the products: the second one has 4.
    EXPECT_THAT(rows, ElementsAre("Drum 1", "Kite 4"));
}

TEST_F(StoreScreenTest, ACardHasRoomForOneCostAndSaysThatThereAreMore) {
    Open();
    Stock({R"({"product_id": "Kite", "product_name": "Kite", "sorting_category": 1,
               "costs": [{"cost_type": 1, "amount": 5}, {"cost_type": 2, "cost_id": 1, "amount": 70},
                         {"cost_type": 2, "cost_id": 2, "amount": 80}],
               "reward_descriptions": [{"reward_type": 3, "reward_asset_id": 101, "min_count": 2, "max_count": 2}]})"});
    // The first cost is shown, and the plus sign stands for the two others.
    EXPECT_TRUE(player.Sees("5") && player.Sees("+"));
    EXPECT_FALSE(player.Sees("70") || player.Sees("80"));
    player.SaveScreenshot("store_several_costs");
}

TEST_F(StoreScreenTest, ALinkLeadsToItsProductInWhateverTabThatIs) {
    std::vector<std::string> tools;
    for (int i = 0; i < 60; ++i)
        tools.push_back(Local(Format("Tool {0}", i), Format(R"("sorting_category": 3, "sorting_index": {0})", i)));
    tools.push_back(Local("Kite", R"("sorting_category": 1)"));
    Stock(tools);
    // The link gives tab 0 and a product that lies in tab 3, so the product has to decide the tab.
    const Handle<ViewController> store = Open(StoreViewPopulator::BuildArgs(0, "Tool 50"));
    player.WaitFor("Tool 50");
    // Tool 0 heads the same tab, so its absence shows that the list has scrolled down to the
    // linked product.
    EXPECT_FALSE(player.Sees("Tool 0"));

    player.Tap("Offers");
    player.WaitFor("Kite");
    EXPECT_FALSE(player.Sees("Gems")) << "a tab without products";
    // Kite is on screen but still counts as unviewed, whereas Tool 50, whose tab has been left, no
    // longer does.
    EXPECT_TRUE(StoreStore::Instance().seenProducts.unviewedPurchasableProducts.Contains("Kite"));
    EXPECT_FALSE(StoreStore::Instance().seenProducts.unviewedPurchasableProducts.Contains("Tool 50"));
    TakeCall("game/android/get_products/").Answer();
    Stock({});
    EXPECT_TRUE(player.Sees("There's nothing to buy right now. Come back soon!"));
}

TEST_F(StoreScreenTest, CanBeUsedWhileTheWayLeadsToOneOfSeveralProducts) {
    std::vector<std::string> products;
    for (int i = 0; i < 60; ++i)
        products.push_back(Local(Format("Kite {0}", i), Format(R"("sorting_category": 1, "sorting_index": {0})", i)));
    Stock(products);
    RecyclingScroller& list = Open()->Node().GetComponentInChildren<EnhancedGridWidget>()->Scroller();
    NavigationController& navigation = NavigationController::Instance();
    int changes = 0;
    navigation.navigationHighlightObservable.Observe({&navigation, [&] {
                                                          // If the highlight changed without end, the test would never
                                                          // finish. So this ends the guidance after 500 changes.
                                                          if (++changes > 500)
                                                              navigation.SetNavigationTarget(nullptr);
                                                      }});
    navigation.SetNavigationTarget(New<NavigationHint>(
        DictionaryRef{{"name", "store_product"}, {"product_id", ListRef{"Kite 3", "Kite 4", "Kite 10"}}}));
    player.Advance(1);
    // Three products match the hint, yet the highlight must settle on one instead of moving
    // between them.
    EXPECT_EQ(changes, 1);
    // Scrolls far from the matching products. If the guidance kept pulling at the list, the
    // position would differ a second later.
    list.SetScrollPosition(1900);
    player.Advance(1);
    EXPECT_EQ(list.ScrollPosition(), 1900);
    // The controller is shared and the observer refers to the local changes, so the guidance ends
    // while that variable still exists.
    navigation.SetNavigationTarget(nullptr);
}

TEST_F(StoreScreenTest, KeepsUpWithThePlayersGemsAndStaysOnTheChosenTab) {
    // Kite costs 5 gems, so it is grey at 0 and becomes available at exactly 5.
    Receive(Answers::Points(0));
    Stock({Local("Kite", R"("sorting_category": 1)"), Local("Saw", R"("sorting_category": 3)")});
    Open();
    EXPECT_TRUE(player.Sees("Grey Face"));
    Receive(Answers::Points(5));
    player.Settle();
    EXPECT_FALSE(player.Sees("Grey Face"));

    player.Tap("Supplies");
    // Removes the only product of the first tab and then brings it back. The tabs change around
    // the chosen one, which must stay selected both times.
    Stock({Local("Saw", R"("sorting_category": 3)")});
    Stock({Local("Kite", R"("sorting_category": 1)"), Local("Saw", R"("sorting_category": 3)")});
    EXPECT_TRUE(player.Sees("Saw"));
}

TEST_F(StoreScreenTest, ItsProductsCanChangeWhileItClosesAndItsListStillCoasts) {
    std::vector<std::string> products{Local("Saw", R"("sorting_category": 3)")};
    for (int i = 0; i < 60; ++i)
        products.push_back(Local(Format("Kite {0}", i), Format(R"("sorting_category": 1, "sorting_index": {0})", i)));
    for (const bool isTabTapped : {true, false}) {
        Stock(products);
        const Handle<ViewController> store = Open();
        RecyclingScroller& list = store->Node().GetComponentInChildren<EnhancedGridWidget>()->Scroller();
        // Moves down and partly back up, with time in between for the list to build its cells at
        // each place.
        for (const float position : {2400.0f, 1600.0f}) {
            list.SetScrollPosition(position);
            player.Advance(0.5);
        }
        // The fling leaves the list moving by itself when the dismissal begins, so closing,
        // coasting and the change of products below all overlap.
        player.input.Fling({375, 900}, {375, 500});
        const auto populator = store->GetComponent<ViewWidgetPopulator>();
        populator->DismissView();
        // The products change either by a tab tap, sent straight to the callback, or by a
        // catalogue that shrinks from 61 products to one.
        if (isTabTapped)
            populator->GetCallback("on_store_tab_clicked")({1});
        else
            Deliver(Format(R"({{{0}, "local_products": [{1}]}})", categories, products[1]));
        // No expectation follows: the test passes if everything comes to rest without a failure.
        player.Settle();
    }
}

TEST_F(StoreScreenTest, AProductThatHasRestedIsShownAsReady) {
    // Enough gems for Kite, so only the cooldown can make it grey. It ends after 5 seconds, and
    // the screen must notice by itself, as no message arrives.
    Receive(Answers::Points(5));
    Stock({Local("Kite", Format(R"("sorting_category": 1, "promo_purchase_cooldown_end_date": {0})", Now() + 5))});
    Open();
    EXPECT_TRUE(player.Sees("Grey Face"));
    player.Advance(8);
    EXPECT_FALSE(player.Sees("Grey Face"));
}

TEST_F(StoreScreenTest, ALinkWaitsForTheCatalogue) {
    // The first link names only a tab, the second a product. The count of arguments, 1 or 2, tells
    // them apart if the check fails.
    for (const ListRef& args : {ListRef{1}, ListRef{0, "Saw"}}) {
        // Clears what the previous round received, so the screen opens with nothing to lead to and
        // must keep the link until the answer comes.
        Stock({});
        Open(args);
        TakeCall("game/android/get_products/")
            .Answer(Format(R"({{{0}, "local_products": [{1}, {2}]}})", categories,
                           Local("Kite", R"("sorting_category": 1)"), Local("Saw", R"("sorting_category": 3)")));
        player.Settle();
        EXPECT_TRUE(player.Sees("Saw")) << args.Count();
        CloseAllViews();
    }
}

} // namespace
} // namespace Pellory
