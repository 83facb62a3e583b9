/*
 * Plays through the popups for rewards, costs, searches and missing resources as a player would,
 * by tapping and reading what is on the screen. A test sends server data with Receive, opens a
 * view with made-up arguments, and then checks texts, open layers, callbacks and logged errors.
 * Views animate and data takes time to show, so steps are separated by Settle or Advance; where a
 * test leaves these out, it acts on a view that is still changing. The later tests also answer or
 * refuse purchase calls by hand, which lets them check the time in between.
 */
#include "game/common/pellory_view_constants.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/ui/rewards/cost_button_data_key_populator.h"
#include "game/common/ui/rewards/cost_list_widget_data_factory.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/search_item_popup_populator.h"
#include "game/inventory/ui/rewards/cost_detail_view_populator.h"
#include "game/inventory/ui/rewards/reward_detail_view_populator.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/realm/records/world_pve.h"
#include "game/store/ui/insufficient_resources_populator.h"
#include "runtime/text.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

using enum RewardType;

class RewardPopupTest : public JourneyTest {
protected:
    // These dialogs use the populator of alerts, because it shows any widget data that it is given.
    RewardPopupTest() {
        // The keys name the entries of the data that the test passes in. The two CostButtons take
        // their state from such an entry as well, and both close the dialog when they work.
        WriteData("views/tags.xml", R"(<Dialog populator="AlertPopupPopulator" title="Tags">
            <RewardDescriptions key="grid"/><RewardDescriptions key="empty"/><Costs key="costs"/>
            <Button style="premium"><Prices key="prices"/></Button>
            <CostButton key="stay" call="dismiss_view"/><CostButton key="go" label="Go" call="dismiss_view"/>
          </Dialog>)");
        // The scope makes the row read its keys from the energy entry, so is_visible and
        // countdown_text come from there.
        WriteData("views/countdown.xml", R"(<Dialog populator="AlertPopupPopulator" title="Energy">
            <Row scope="energy">
              <RewardRefreshCountdownChildPopulator/><Text name="Time Left" key="countdown_text" if="is_visible"/>
            </Row>
          </Dialog>)");
    }

    static const PelloryViewConstants& Views() { return PelloryViewConstants::Instance(); }
    static int ModalCount() { return ViewManager::Instance().GetViewCountInLayer("modal"); }

    // Settling lets open views take up the new amount before the next check. A test that needs the
    // moment before that calls Receive itself.
    void ReceivePoints(int points) {
        Receive(Answers::Points(points));
        player.Settle();
    }
};

TEST_F(RewardPopupTest, TheKitShowsRewardsAndCostsAndATapExplainsThem) {
    ReceivePoints(120);
    const std::vector<Ref<Cost>> costs{New<Cost>(PREMIUM, 1, 100), New<Cost>(RESOURCE, 3, 2500)};
    // An empty dictionary stands under one grid key, to show that a grid without any rewards does
    // no harm to the rest of the dialog.
    const DictionaryRef data{
        {"costs", RewardDetailWidgetDataFactory::PopulateCosts({}, costs)},
        {"prices", CostListWidgetDataFactory::PopulateCostListWidget(costs, 3)},
        {"grid", RewardDescriptionGridChildPopulator::PopulateWidgetData(FromJson<std::vector<Ref<RewardDescription>>>(
                     R"([{"reward_type": 3, "reward_asset_id": 102, "min_count": 2, "max_count": 5, "is_special": true},
                         {"reward_type": 14, "reward_asset_id": 1}])"))},
        {"empty", DictionaryRef()}};
    // Each populator writes its button into data under its own key. The button without a cost is
    // not interactable, and shows the disabled text instead of its label.
    for (const auto& [key, cost] :
         {std::pair<const char*, Ref<Cost>>{"go", New<Cost>(ENERGY, 1, 15)}, {"stay", nullptr}})
        New<CostButtonDataKeyPopulator>(
            data, "", key, &ViewManager::Instance().Node(), nullptr,
            CostButtonDataKeyPopulator::State{
                .interactable = cost != nullptr, .disabledButtonText = "Too far", .cost = cost, .buttonText = "Go"})
            ->Populate();
    const auto model = Present({"Tags", "dialog"}, {Value(data)})->GetComponentInChildren<WidgetModel>();
    // The view reads the same dictionary that the test changes, so a refresh is enough to show the
    // new state. The loop ends with true because the button has to work for the last tap.
    for (const bool isEnabled : {false, true}) {
        data.At("go").AsDictionary().Set("cost_button_enabled", isEnabled);
        model->RefreshChildren();
        player.Settle();
        EXPECT_EQ(player.Sees("15"), isEnabled);
    }
    player.SaveScreenshot("reward_tags");
    EXPECT_TRUE(player.Sees("120 / 100") && player.Sees("7,500") && player.Sees("Too far"));
    EXPECT_FALSE(player.CanTap("Too far"));

    player.Tap("Energy");
    player.WaitFor("You need Energy to challenge rivals in the city. Your Energy refills over time.");
    player.Tap("Close");
    player.Tap("0 / 2.5k");
    player.WaitFor("Timber");
    player.PressBack();
    // The enabled button calls dismiss_view, so the tap closes the whole dialog.
    player.Tap("15");
    EXPECT_FALSE(player.SeesView("Tags"));
}

TEST_F(RewardPopupTest, TheCostDetailFollowsTheHoldingAndLeadsToMore) {
    ReceivePoints(1499);
    // With 1499 points one is missing, so the call shows the popup and returns true.
    EXPECT_TRUE(UIInventoryService::DisplayViewIfPointsUnmet(1500));
    player.WaitFor("Not Enough Gems");
    player.Settle();
    player.SaveScreenshot("cost_detail");
    // The last missing point arrives while the popup is open, and its title must change without
    // reopening it.
    ReceivePoints(1500);
    EXPECT_TRUE(player.Sees("Gems"));
    player.Tap("Get More");
    // Get More replaces the popup with a dialog, instead of leaving the two on top of each other.
    EXPECT_FALSE(player.Sees("Get More"));
    EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("dialog"), 1);

    // Item 999 has no details, and the popup offers no way to get more of it.
    Present(Views().viewCostDetailPopup, CostDetailViewPopulator::BuildArgs(ITEM, 999, 1, false, true));
    EXPECT_FALSE(player.Sees("Get More"));
    player.PressBack();
    Present(Views().viewCostDetailPopup, {RESOURCE, 1, 500});
    player.Tap("Get More");
    player.WaitForView(Views().viewContextualInventoryPopup.viewAddress);
    // Going back from the inventory must not bring up the cost detail again, since Get More closed
    // it.
    player.PressBack();
    EXPECT_FALSE(player.Sees("Get More"));
}

TEST_F(RewardPopupTest, TheRewardDetailFollowsTheHoldingAndItsLink) {
    // The popup opens before the points arrive, so the owned amount has to be updated while it is
    // shown.
    Present(Views().viewRewardDetailPopup, {PREMIUM, 1, true});
    ReceivePoints(1250);
    EXPECT_TRUE(player.Sees("Owned: 1,250"));
    player.PressBack();

    Present(Views().viewRewardDetailPopup, RewardModelUtility::BuildRewardDetailArgs(HERO_SHARD, 1, 5));
    // The link leads from the shards to the hero: the modal goes and one dialog takes its place.
    player.Tap("Who's Mabel?");
    EXPECT_EQ(ModalCount(), 0);
    EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("dialog"), 1);

    // Without details there is nothing to show, so the popup must not stay open, and the reason is
    // logged once.
    ViewManager::Instance().PresentView(Views().viewRewardDetailPopup, {ITEM, 999, true});
    player.Advance(1);
    EXPECT_EQ(ModalCount(), 0);
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Reward Detail does not exist")));
}

TEST_F(RewardPopupTest, TheCountdownShowsOnlyWhileEnergyIsBelowItsCap) {
    ReceiveTables(R"({"energy": {"2": {"energy_type": 2, "base_cap": 20, "active": true}}})");
    Present({"Countdown", "dialog"},
            {Value(DictionaryRef{{"energy", RewardRefreshCountdownChildPopulator::PopulateWidgetData(ENERGY, 2)}})});
    // There is a cap but no energy record for the player yet, so no countdown runs.
    EXPECT_FALSE(player.Sees("Time Left"));
    int version = 0;
    // The first amount is one below the cap of 20 and the second reaches it, which is the point
    // where the countdown must vanish.
    for (const auto& [amount, isShown] : {std::pair{19, true}, {20, false}}) {
        const DictionaryRef energy{{"energy_type", 2},
                                   {"last_update_amount", amount},
                                   {"cap", 20},
                                   {"rate", 1},
                                   {"rate_interval", 300},
                                   {"last_update_time", Now()},
                                   {"row_version", ++version}};
        Receive(DictionaryRef{{"user_energy", DictionaryRef{{"2", energy}}}});
        // One energy comes back every 300 seconds, so 2.5 seconds later a little over 4:57 is
        // left. Looking for 4:5 accepts the times from 4:50 to 4:59, and so does not depend on the
        // exact second.
        player.Advance(2.5);
        EXPECT_EQ(player.Sees("Time Left"), isShown);
        EXPECT_EQ(std::ranges::any_of(player.ShownTexts(), [](const auto& text) { return Contains(text, "4:5"); }),
                  isShown);
    }
}

TEST_F(RewardPopupTest, AChestsGridTellsItsCallerOnlyOnceItHasGone) {
    int dismissals = 0;
    std::vector<Ref<Reward>> rewards;
    // Fourteen rewards are more than fit at once, so the last ones have to be scrolled to.
    for (const int id : {101, 102, 103, 104, 201, 202, 203, 204, 301, 401, 402, 403, 501, 502})
        rewards.push_back(New<Reward>(ITEM, id, 2));
    Present({"Common/RewardGridPopup", "modal"},
            RewardGridPopulator::BuildArgs(rewards, "Oak Chest", 3, [&] { ++dismissals; }));
    player.SaveScreenshot("reward_grid");
    EXPECT_TRUE(player.Sees("Oak Chest") && player.Sees("Level 3"));
    player.ScrollTo("Crib Notes", "Removal Van");
    player.Tap("Removal Van");
    // This closes the detail of the tapped reward. The grid is still open below it, so its caller
    // must not have been told yet.
    player.Tap("Close");
    EXPECT_EQ(dismissals, 0);
    player.Tap("Okay");
    EXPECT_EQ(dismissals, 1);
}

TEST_F(RewardPopupTest, ATargetsTiersAreListedInOrder) {
    // Tier 2 comes first in the data, so the expected order can't come from the order of the text.
    const auto pve = FromJson<Ref<WorldPve>>(R"({"pve_reward_tiers": {
        "2": {"reward_tier": 2, "required_score": 25000, "reward_descriptions": [
            {"reward_type": 1, "reward_asset_id": 1, "min_count": 20, "max_count": 20},
            {"reward_type": 3, "reward_asset_id": 403, "min_count": 1, "max_count": 3, "is_special": true}]},
        "1": {"reward_tier": 1, "required_score": 500, "reward_descriptions": [{"reward_type": 2, "reward_asset_id": 1}]}}})");
    Present({"Realm/CollabRewardDetail", "dialog"}, {Value(pve)});
    player.SaveScreenshot("reward_tiers");
    // Positions grow upwards, so each text must have a smaller y than the one before. Infinity
    // lets the first one pass.
    float above = INFINITY;
    for (const char* text : {"Tier 1", "Coins", "25k", "Gold Star"}) {
        const float height = player.Find(text).Position().y;
        EXPECT_LT(height, above) << text;
        above = height;
    }
}

TEST_F(RewardPopupTest, TheSearchPopupClosesOnceItsTrimmedTextIsAccepted) {
    std::vector<std::string> searches;
    Present({"Common/SearchItemPopup", "modal"},
            SearchItemPopupPopulator::BuildArgs("Find an Item", "What is it called?", [&](const std::string& text) {
                searches.push_back(text);
                return text == "tea";
            }));
    // The Clear button is there only while the field holds some text.
    EXPECT_FALSE(player.Sees("Clear"));
    // The spaces around the word must be gone both from the field and from what the callback gets.
    // Enter and the Search button submit in the same way.
    player.Type("Search Text", "  scone ");
    player.PressEnter();
    player.SaveScreenshot("search_popup");
    EXPECT_TRUE(player.Sees("scone"));
    player.Tap("Clear");
    EXPECT_FALSE(player.Sees("scone") || player.Sees("Clear"));
    player.Type("Search Text", "tea ");
    player.Tap("Search");
    EXPECT_THAT(searches, testing::ElementsAre("scone", "tea"));
    EXPECT_EQ(ModalCount(), 0);
}

// Starts each test with 120 points, so a price of 500 leaves 380 missing.
class InsufficientResourcesTest : public RewardPopupTest {
protected:
    void SetUp() override {
        RewardPopupTest::SetUp();
        ReceivePoints(120);
    }

    // The frames let the new catalogue be taken in before a popup chooses a product from it.
    void ReceiveCatalogue(const std::string& catalogue) {
        Receive(catalogue);
        RunFrames(6);
    }

    // Takes the whole price, not the missing part, which the popup works out from the holding. The
    // callbacks add to one log, so a test can check which of them ran, how often and in what
    // order.
    void OpenForMissingPoints(int points) {
        ViewManager::Instance().PresentView(Views().viewInsufficientResourcesPopup,
                                            InsufficientResourcesPopulator::BuildArgs(
                                                New<Reward>(PREMIUM, 1, points),
                                                [this] { callbackLog += "unavailable;"; },
                                                [this] { callbackLog += "bought;"; }));
        player.Advance(1);
    }

    std::string callbackLog;
};

TEST_F(InsufficientResourcesTest, SellsTheSmallestProductThatIsEnough) {
    // Of 380 missing points, the small product covers just 300. The medium one with 400 is the
    // smallest that is enough, though it is listed after the large one.
    ReceiveCatalogue(
        R"({"iap_products": [{"product_id": "large", "product_name": "Chest of Gems", "product_points": 1000},
                               {"product_id": "small", "product_name": "Pinch of Gems", "product_points": 300},
                               {"product_id": "medium", "product_name": "Pouch of Gems", "product_points": 400,
                                "product_description": "Enough Gems for a few upgrades."}]})");
    Present({"Kit/GalleryPopup", "dialog"});
    OpenForMissingPoints(500);
    player.SaveScreenshot("insufficient_resources");
    EXPECT_TRUE(player.Sees("380") && player.Sees("Pouch of Gems") && player.Sees("×400"));

    // Cancelling fails a single purchase. Neither callback runs, and the popup stays open so that
    // Buy can be tapped again.
    appStore.nextFailure = PurchaseFailureReason::UserCancelled;
    player.Tap("Buy");
    EXPECT_EQ(callbackLog, "");
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("UserCancelled")));
    player.Tap("Buy");
    // The purchase counts once the server has answered with the product, and only then does the
    // caller hear of it.
    TakeCall("game/android/purchase_product/").Answer(R"({"product_ids": ["medium"]})");
    player.Settle();
    EXPECT_EQ(callbackLog, "bought;");
    EXPECT_FALSE(ViewManager::Instance().HasBlockingViews());

    // The points are still 120, so 5000 - 120 = 4880 are missing, more than the largest product
    // gives. The caller is told at once and no popup stays open.
    OpenForMissingPoints(5000);
    EXPECT_EQ(callbackLog, "bought;unavailable;");
    EXPECT_EQ(ModalCount(), 0);
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("more than 4880 of PREMIUM:1!")));
}

TEST_F(InsufficientResourcesTest, ClosesOnceNothingIsMissingUnlessAPurchaseIsUnderWay) {
    ReceiveCatalogue(
        R"({"iap_products": [{"product_id": "medium", "product_name": "Pouch of Gems", "product_points": 400}]})");
    const auto isOpen = [&] { return player.SeesView("Common/InsufficientResourcesPopup"); };
    OpenForMissingPoints(500);
    // The missing amount is worked out again while the popup is open: 500 - 450 = 50.
    ReceivePoints(450);
    EXPECT_TRUE(isOpen() && player.Sees("50"));
    // Nothing is missing now, so the popup starts to leave. There is no Settle here, so that the
    // tap lands before it has gone, and that tap must not start a purchase.
    Receive(Answers::Points(500));
    player.TapAt("Buy");
    EXPECT_FALSE(isOpen());
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty()) << "the tap came while it left";

    ReceivePoints(120);
    OpenForMissingPoints(500);
    player.Tap("Buy");
    // The points are enough again, but the popup has to wait for the outcome of the purchase under
    // way. When that is refused, the popup closes without running either callback.
    ReceivePoints(500);
    EXPECT_TRUE(isOpen());
    TakeCall("game/android/purchase_product/").Refuse("Sold out");
    player.Settle();
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(callbackLog, "");
    log.TakeErrors();
}

TEST_F(InsufficientResourcesTest, PrefersABundleWhichItOnlyShows) {
    // The plain product would cover the 380 missing points with less to spare, but the product
    // with an item list is chosen over it.
    ReceiveCatalogue(R"({"iap_products": [{"product_id": "plain", "product_points": 400},
        {"product_id": "hamper", "product_name": "Hamper", "product_points": 900,
         "product_item_list": [{"item_id": 101, "item_count": 1}],
         "reward_descriptions": [{"reward_type": 3, "reward_asset_id": 101, "min_count": 1, "max_count": 1}]}]})");
    OpenForMissingPoints(500);
    EXPECT_TRUE(player.Sees("Hamper"));
    // For a bundle, Buy opens the store view with its contents and places no order.
    player.Tap("Buy");
    EXPECT_TRUE(player.SeesView("Store/MultiItemProductModal"));
    EXPECT_TRUE(appStore.UnconfirmedOrders().empty());
    player.Tap("1 Minute Speedup");
    EXPECT_TRUE(player.SeesView("Inventory/RewardDetailPopup"));
}

TEST_F(InsufficientResourcesTest, ALocalPurchaseIsMadeOnceAndOutlivesThePopup) {
    constexpr const char* path = "game/purchase/buy_local_store_product/";
    ReceiveConfig(R"({"store_points_purchases_enabled": true})");
    // The product has no price, so its button reads Free, and the 500 it gives cover the 380
    // missing.
    ReceiveCatalogue(R"({"local_products": [{"product_id": "swap", "product_name": "Swap",
        "reward_descriptions": [{"reward_type": 1, "reward_asset_id": 1, "min_count": 500, "max_count": 500}]}]})");
    OpenForMissingPoints(500);
    player.Tap("Free");
    // The second tap comes while the first purchase is unanswered, and must not send another call.
    player.TapAt("Free");
    const std::vector<std::string> calls = UntakenCalls();
    // Other calls may be waiting too, so only those to this path are counted. The test stops here
    // if there is not exactly one, since the answer below needs it.
    ASSERT_EQ(std::ranges::count(calls, path), 1);
    // All views are gone before the answer arrives, so the callback must not depend on the popup
    // still being there.
    ViewManager::Instance().DismissAllViews();
    player.Advance(1);
    TakeCall(path).Answer("{}");
    EXPECT_EQ(callbackLog, "bought;");
}

} // namespace
} // namespace Pellory
