/*
 * Follows offers from the server's answer to the screen: which highlight comes next, when a timed
 * offer appears, what the HUD shows, and when the badge for other games goes out. A test sends
 * products, adds the controller or data source it needs to a new scene node, and lets frames run
 * so that it can react. Where the player acts, calls stay pending until the test answers or
 * refuses them, so it can look at the state in between.
 */
#include "engine/data/type_registry.h"
#include "engine/scene/scene_node.h"
#include "game/common/records/reward.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/cross_promo/cross_promo_badge_data_source.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "game/store/ui/offers/store_highlight_controller.h"
#include "game/store/ui/offers/store_highlight_hud_populator.h"
#include "game/store/ui/products_view_populator_base.h"
#include "game/store/ui/ui_store_service.h"
#include "tests/journeys/journey_fixture.h"
#include "tests/journeys/recording_browser.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

class OffersTest : public JourneyTest {
protected:
    void SetUp() override {
        JourneyTest::SetUp();
        ReceiveGameState("{}");
    }

    /// Creates a new controller, as each login does, and returns the id of the product that it highlights.
    std::string Highlight() {
        const auto node = SceneNode::Create("Offers");
        node->AddComponent<StoreHighlightController>();
        RunFrames(6);
        // Reads a static field of the controller's class, not of the node. The reference keeps the
        // product, so its id can still be returned after the node has been destroyed.
        const Ref<AbstractPromoProductDetails> promo = StoreHighlightController::highlightedPromo;
        CloseAllViews();
        node->Destroy();
        RunFrames(2);
        return promo ? promo->productId : "";
    }

    // Each id becomes one highlighted product. `members` is added to every one of them and must
    // begin with a comma if it is not empty.
    void ReceiveHighlights(const std::vector<std::string>& ids, const std::string& members = "") {
        std::string products;
        // The sort order is the length of the text built so far. It is 0 for the first id and
        // grows with each one added, so the highlights are sorted in the order of the list.
        for (const std::string& id : ids)
            products += (products.empty() ? "" : ",") + (R"({"product_id": ")" + id + R"(", "product_type": 1,
                "highlight_type": 2, "highlight_sort_order": )" +
                                                         ToText(products.size()) + members + "}");
        Receive(R"({"iap_products": [)" + products + "]}");
        RunFrames(6);
    }

    /// Returns an offer that the player can buy once.
    static std::string TimedOffer(const std::string& id, int bought) {
        // The doubled braces are literal braces for Format. With a limit of 1, a `bought` of 1
        // makes the offer sold out, and 0 leaves it for sale for 600 seconds.
        return Format(R"({{"product_id": "{0}", "product_name": "{0}", "highlight_type": 4,
            "promo_max_purchase_count": 1, "promo_purchase_count": {1}, "promo_end_date": {2},
            "style": {{"is_timed_progression_promo": true}}, "reward_descriptions": [
              {{"reward_type": 3, "reward_asset_id": 101, "min_count": 1}},
              {{"reward_type": 3, "reward_asset_id": 301, "min_count": 1}}]}})",
                      id, bought, Now() + 600);
    }
};

TEST_F(OffersTest, EveryHighlightHasItsTurnBeforeOneComesAgain) {
    EXPECT_EQ(Highlight(), "");
    ReceiveHighlights({"a", "b", "c"});
    std::string turns;
    // Each round has a new controller, so whose turn it is has to be remembered outside of it.
    // Three highlights in five rounds give "abc" and then start over with "ab".
    for (int life = 0; life < 5; ++life)
        turns += Highlight();
    EXPECT_EQ(turns, "abcab");

    // Both products have been bought once with a limit of 1, so there is nothing left to
    // highlight.
    ReceiveHighlights({"a", "b"}, R"(, "promo_purchase_count": 1, "promo_max_purchase_count": 1)");
    EXPECT_EQ(Highlight(), "");
    ReceiveHighlights({"a", "b"}, R"(, "promo_end_date": )" + ToText(Now() - 1));
    EXPECT_EQ(Highlight(), "") << "they have ended";
}

TEST_F(OffersTest, AGameIsNewUntilOneWasVisitedWhichASecondTapDoesNotRepeat) {
    ReceiveConfig(R"({"unfolding_overrides": {"REALM": 1}})");
    const auto badge = SceneNode::Create("Badge")->AddComponent<CrossPromoBadgeDataSource>();
    badge->StartObserving();
    Receive(R"({"last_cross_promo_id": 3})");
    Present({"Store/CrossPromoDialog", "dialog"});
    TakeCall("game/cross_promo/get_cross_promos/").Refuse("Not now");
    EXPECT_EQ(badge->GetCount(), 1);
    // Takes the error of this refusal out of the log. Otherwise it would still be there for the
    // same check after the second refusal, which would then prove nothing.
    EXPECT_FALSE(log.TakeErrors().empty());
    player.Tap("Retry");
    // The null in the list must not keep the real entry from being shown.
    TakeCall("game/cross_promo/get_cross_promos/")
        .Answer(R"({"cross_promos": [{"id": 3, "title": "Snail Mail", "banner": "emoji:🐌"}, null]})");
    player.WaitFor("Snail Mail");
    // Seeing the list is not enough to clear the badge. It goes out after a visit that succeeds.
    EXPECT_EQ(badge->GetCount(), 1);
    player.Tap("Play");
    // The first call is still pending, so the button must not send another. Once the call has been
    // refused, the banner can be tapped to try again.
    EXPECT_FALSE(player.CanTap("Play"));
    TakeCall("game/cross_promo/on_click/").Refuse("Closed");
    player.Settle();
    EXPECT_FALSE(log.TakeErrors().empty());
    player.Tap("Banner");
    // Must exist before the call is answered, because the answer is what opens the link.
    const RecordingBrowser browser;
    TakeCall("game/cross_promo/on_click/").Answer(R"({"game_link": {"url": "https://games.test/snail-mail"}})");
    EXPECT_THAT(browser.opened, testing::ElementsAre("https://games.test/snail-mail"));
    EXPECT_EQ(CrossPromoStore::Instance().lastCrossPromoIdViewed, 3);
    player.Settle();
    EXPECT_EQ(badge->GetCount(), 0);
}

TEST_F(OffersTest, ATimedOfferGivesWayToTheNext) {
    // Acorn has been bought as often as it can be, so the HUD must pass over it and show Beet
    // although Acorn comes first.
    Receive(R"({"local_products": [)" + TimedOffer("Acorn", 1) + "," + TimedOffer("Beet", 0) + "]}");
    const auto hud = SceneNode::Create("Hud")->AddComponent<TimedProgressionPromoHudPopulator>();
    RunFrames(2);
    EXPECT_EQ(hud->GetData().Get("promo_detail_params").AsList()[2], "Beet");

    // Shows two products one after the other. The second must replace the first in the view that is already open.
    for (const char* id : {"Acorn", "Beet"}) {
        const auto adapter = StoreService::GetViewAdapterForProduct(id);
        const ViewLayerPair& view = UIStoreService::GetProductContentsViewLayerPair(adapter);
        ViewManager::Instance().RefreshTopOrPresentView(view.viewAddress, view.layerName,
                                                        ProductsViewPopulatorBase::BuildArgs(adapter, false));
        player.WaitFor(id);
    }
    EXPECT_FALSE(player.Sees("Acorn"));
}

TEST_F(OffersTest, EachTimedOfferWaitsForItsTurnUnlessItIsBoughtMeanwhile) {
    // Creates the controller by its registered name, before any offer arrives.
    SceneNode::Create("Offers")->Attach(
        TypeRegistry::Instance().Find("TimedProgressionPopUpController")->create().Cast<Component>());
    Receive(R"({"iap_products": [{"product_id": "basic", "product_name": "Points", "product_type": 1}]})");
    // Keeps a dialog open while the offers come in, so they have to wait behind it.
    Present({"Heroes/RazezeListDialog", "dialog"});
    std::string offers;
    for (const char* name : {"Acorn", "Beet", "Corn"}) {
        // Each answer repeats the offers so far and adds one, so the list grows from Acorn to all
        // three.
        offers += (offers.empty() ? "" : ",") + TimedOffer(name, 0);
        Receive(R"({"local_products": [)" + offers + "]}");
        RunFrames(2);
    }
    // Marks Beet as bought while it is still waiting. It must lose its turn, and Corn must follow
    // Acorn.
    Receive(R"({"local_products": [)" + TimedOffer("Acorn", 0) + "," + TimedOffer("Beet", 1) + "," +
            TimedOffer("Corn", 0) + "]}");
    for (const char* due : {"Acorn", "Corn"}) {
        // The first press closes the dialog and brings up Acorn. The second closes Acorn and
        // brings up Corn.
        player.PressBack();
        player.WaitFor(due);
    }
}

TEST_F(OffersTest, ANewHeroWhomTheTablesLackIsWelcomeAllTheSame) {
    // Uses a hero id that the tables lack. The view must still open, and the gap must be logged
    // exactly once.
    const std::vector<Ref<Reward>> rewards{New<Reward>(RewardType::HERO_UNLOCK, 987654, 1)};
    Present({"Store/NewRazezeReceived", "modal"}, {rewards});
    EXPECT_TRUE(player.SeesView("Store/NewRazezeReceived"));
    EXPECT_EQ(log.TakeErrors().size(), 1u);
}

TEST_F(OffersTest, AWithdrawnHighlightLeavesTheHud) {
    // This product is in both answers, so the second one withdraws the highlight without emptying
    // the list.
    constexpr const char* plain = R"({"product_id": "basic", "product_name": "Points", "product_type": 0})";
    Receive(Format(R"({{"iap_products": [{0}, {{"product_id": "a", "product_name": "Acorns", "product_type": 1,
        "highlight_type": 2, "icon_asset": "emoji:x"}}]}})",
                   plain));
    RunFrames(6);
    const auto hud = SceneNode::Create("Hud")->AddComponent<StoreHighlightHudPopulator>();
    SceneNode::Create("Offers")->AddComponent<StoreHighlightController>();
    player.Settle();
    CloseAllViews();
    // Has to hold before the highlight is withdrawn, or the false at the end could mean that it
    // never reached the HUD.
    ASSERT_EQ(hud->GetData().Get("is_there_promo_to_highlight"), true);
    Receive(Format(R"({{"iap_products": [{0}]}})", plain));
    player.Settle();
    EXPECT_EQ(hud->GetData().Get("is_there_promo_to_highlight"), false);
}

} // namespace
} // namespace Pellory
