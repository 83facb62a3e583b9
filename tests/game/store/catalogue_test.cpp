/*
 * Feeds the store JSON answers in the form the server sends them, and checks what the stores,
 * services, timers and badges make of them. A test sends products with ReceiveIap or ReceiveLocal,
 * then reads StoreStore or asks StoreService about them. Relaunch stands for closing and reopening
 * the game: what was saved must come back, while products have to be sent again. Where time
 * matters, a test sets an end date relative to now and lets the seconds run past it.
 */
#include "foundation/utility/stable_hash.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/reward.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/records/user_counter_unit.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/purchasable_local_product_badge_data_source.h"
#include "game/store/model/catalogue/store_controllers.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using Ids = std::vector<std::string>;

class CatalogueTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        ReceiveGameState("{}");
    }

    // Stops the application and sets the fixture up again within the same test. This separates
    // what was written to storage from what was merely held in memory.
    void Relaunch() {
        StopApplication();
        SetUp();
    }

    // Takes JSON objects joined by commas, without the brackets of the list.
    void ReceiveIap(const std::string& products) {
        Receive(R"({"iap_products": [)" + products + "]}");
        RunFrames(6);
    }

    // An empty string sends an empty list, not null. The difference matters: an empty list
    // withdraws the products, while null leaves them as they were.
    void ReceiveLocal(const std::string& products) { Receive(R"({"local_products": [)" + products + "]}"); }

    static StoreStore& Store() { return StoreStore::Instance(); }
    static std::string In(int seconds) { return ToText(Now() + seconds); }
};

TEST_F(CatalogueTest, HashedIdsAreStableAndStepAsideForACollision) {
    // Compares with a literal, so a change to the hash algorithm fails here instead of silently
    // giving products other ids.
    EXPECT_EQ(StableHash(""), 0x162A16FE);
    // Takes the place that "té.local" would hash to before the product arrives. The product must
    // then settle on the next number, its hash plus 1, and leave the entry of "another" alone.
    Store().hashedProductIdToProductId.Set(StableHash("té.local"), "another");
    ReceiveLocal(R"({"product_id": "té"})");
    EXPECT_TRUE(Store().localStoreProductDetailsByHashedProductIds.Contains(StableHash("té.local") + 1));
}

TEST_F(CatalogueTest, ANullListChangesNothingAndANullProductOrPriceCostsOnlyThatProduct) {
    // The order of the two answers matters. The first fills both lists, and the second sends null
    // for both, so the same expectations must hold after each. "unpriced" is dropped whole because
    // its one cost is null.
    for (const char* answer : {R"({"iap_products": [{"product_id": "a"}, null, {"product_id": "b"}],
            "local_products": [{"product_id": "unpriced", "costs": [null]}, null, {"product_id": "whole"}]})",
                               R"({"iap_products": null, "local_products": null})"}) {
        Receive(answer);
        EXPECT_EQ(Store().iapProductDetails.Keys(), (Ids{"a", "b"})) << answer;
        EXPECT_EQ(Store().localStoreProductDetails.Keys(), Ids{"whole"}) << answer;
    }
}

TEST_F(CatalogueTest, OffersOnlyWhatAProductContainsWhileItIsOnSale) {
    // "oversold" has been bought 4 times with a limit of 3. Its available amount must be 0 and not
    // -1, and it must not be offered although it contains the same 5 items as "bundle".
    ReceiveIap(R"({"product_id": "empty"},
        {"product_id": "bundle", "product_item_list": [{"item_id": 101, "item_count": 5}]},
        {"product_id": "oversold", "product_item_list": [{"item_id": 101, "item_count": 5}],
         "promo_purchase_count": 4, "promo_max_purchase_count": 3})");
    EXPECT_EQ(AbstractPromoProductDetailsExtension::AvailableAmount(*Store().iapProductDetails.At("oversold")), 0);
    const auto offering = StoreService::GetProductsGrantingReward({RewardType::ITEM, 101, 5});
    ASSERT_EQ(offering.size(), 1);
    EXPECT_EQ(offering[0]->productId, "bundle");
    // No product contains videos. So the result must be false, even if the player needs 0 of them.
    EXPECT_FALSE(StoreService::HasStoreProductWithReward({RewardType::REWARDED_VIDEO, 1, 0}));
}

TEST_F(CatalogueTest, SuggestsTheSmallestPackThatCoversTheNeed) {
    // The packs arrive out of order, so taking the first that fits would give "200" for a need of
    // 100. The smallest that covers it is "120". Nothing covers 900, and then the largest pack is
    // suggested.
    ReceiveIap(R"({"product_id": "50", "product_points": 50}, {"product_id": "200", "product_points": 200},
        {"product_id": "120", "product_points": 120})");
    EXPECT_EQ(StoreService::GetBestNonBundleContainingReward({RewardType::PREMIUM, 0, 100})->productId, "120");
    EXPECT_EQ(StoreService::GetBestNonBundleContainingReward({RewardType::PREMIUM, 0, 900})->productId, "200");
}

TEST_F(CatalogueTest, ASubscriptionCountsOnlyUntilItExpires) {
    const char* group = PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS;
    ReceiveIap(R"({"product_id": "pellory.second_builder"})");
    // The product counts as granting the group before the player has subscribed. The subscription
    // itself only arrives in the next answer.
    EXPECT_EQ(StoreService::GetProductsGrantingAttributeGroup(group).size(), 1);
    Receive(R"({"user_subscriptions": {"x": {"product_id": "pellory.second_builder", "expiry_date": )" + In(10) +
            "}}}");
    EXPECT_TRUE(StoreService::HasSubscriptionGrantingAttributeGroup(group));
    EXPECT_EQ(AttributeService::Query(group), 1);

    // Passes the expiry date, which is 10 seconds away, without another answer from the server.
    // The clock alone must end both the subscription and its attribute.
    RunSeconds(11);
    EXPECT_FALSE(StoreService::HasSubscriptionGrantingAttributeGroup(group));
    EXPECT_EQ(AttributeService::Query(group), 0);
}

TEST_F(CatalogueTest, ACooldownIsTimedAndAnnouncedAndFollowsItsProduct) {
    // Sends the same product again with another end of its cooldown.
    const auto receive = [&](int seconds) {
        ReceiveLocal(R"({"product_id": "gift", "product_name": "Tea", "properties": {"notify_on_cooldown_end": true},
            "promo_purchase_cooldown_end_date": )" +
                     In(seconds) + "}");
    };
    receive(7200);
    // The tracker is found by the hash of the product id with ".local" added. The test keeps this
    // one reference to the end, so later answers have to update the same tracker and not put a new
    // one in its place.
    const auto tracker =
        TimerTrackingController::Instance().GetTracker(TimerType::PRODUCT_PURCHASE_COOLDOWN, StableHash("gift.local"));
    EXPECT_NEAR(tracker->GetTimeRemaining(), 7200, 1);
    receive(3600);
    EXPECT_NEAR(tracker->GetTimeRemaining(), 3600, 1);
    // Two answers have set a cooldown by now, but there must be one notification: the second
    // replaces the first.
    ASSERT_EQ(notifications.Pending().Count(), 1);
    EXPECT_EQ(notifications.Pending().Values()[0].body, "Tea is ready to collect!");

    // Withdraws the product by sending an empty list. Its tracker must be cleaned and its
    // notification cancelled, or the player would be called back for a product that is gone.
    ReceiveLocal("");
    EXPECT_EQ(tracker->State(), TimerState::STATE_CLEANED);
    EXPECT_TRUE(notifications.Pending().IsEmpty());
}

TEST_F(CatalogueTest, MarksAndCountsNewProductsUntilTheyHaveBeenSeen) {
    const char* products = R"({"product_id": "free", "sorting_category": 1},
        {"product_id": "dear", "sorting_category": 1, "costs": [{"cost_type": 777, "amount": 5}]},
        {"product_id": "quiet", "style": {"no_badge": true}}, {"product_id": "odd", "product_type": 9})";
    const auto badge = SceneNode::Create("Badge")->AddComponent<PurchasableLocalProductBadgeDataSource>();
    badge->StartObserving();
    // Puts sorting category 1 on tab 2. "free" and "dear" are in that category, so the 2 given to
    // GetTypedCount and ClearBadges is the tab and not the category.
    Receive(R"({"sorting_categories": [{"sorting_category": 1, "display_tab": 2}]})");
    ReceiveLocal(products);
    ReceiveIap(R"({"product_id": "gems"})");
    EXPECT_EQ(badge->GetCount(), 3);
    EXPECT_EQ(badge->GetTypedCount(2), 2);

    // Takes the count of the tab from 2 to 1. The list after the relaunch tells which one was
    // left: "free" is still marked, and "dear" counts as seen.
    StoreService::ClearBadges(2);
    EXPECT_EQ(badge->GetTypedCount(2), 1);
    Store().seenProducts.TrimLastSeenDict();
    badge->StopObserving();
    Relaunch();
    ReceiveLocal(products);
    EXPECT_EQ(Store().seenProducts.unviewedPurchasableProducts.ToVector(), (Ids{"free", "quiet"}));
}

TEST_F(CatalogueTest, WhatWasSeenStaysSeenWhereTheCatalogueHasNotCome) {
    const char* product = R"({"product_id": "dear", "costs": [{"cost_type": 777, "amount": 5}]})";
    ReceiveLocal(product);
    Store().seenProducts.MarkPurchasableProductAsViewed("dear");
    Store().seenProducts.TrimLastSeenDict();
    Relaunch();
    // Trims while no product has come since the relaunch. If trimming dropped each id that the
    // catalogue lacks at this moment, "dear" would be forgotten and could be marked as new again.
    Store().seenProducts.TrimLastSeenDict();
    ReceiveLocal(product);
    EXPECT_TRUE(Store().seenProducts.unviewedPurchasableProducts.IsEmpty());
}

TEST_F(CatalogueTest, MarksASeenProductAgainOnceThePlayerCanAffordIt) {
    const auto badge = SceneNode::Create("Badge")->AddComponent<PurchasableLocalProductBadgeDataSource>();
    badge->StartObserving();
    // Costs 2 of item 101, of which the player has none yet.
    ReceiveLocal(R"({"product_id": "swap", "costs": [{"cost_type": 3, "cost_id": 101, "amount": 2}]})");
    Store().seenProducts.MarkAllPurchasableProductsAsViewed();
    EXPECT_EQ(badge->GetCount(), 0);

    // Puts exactly the 2 items that the price asks for into the inventory. The badge must go from
    // 0 to 1 from this change alone, because no new products are sent.
    const Ref<UserCounterUnit> held = New<UserCounterUnit>();
    held->count = 2;
    ItemStore::Instance().userItems.Put(101, held);
    EXPECT_EQ(badge->GetCount(), 1);
}

TEST_F(CatalogueTest, ATimedPromotionIsNewOnlyOnce) {
    // "late" ends in 900 seconds and is sent first, "soon" ends in 600. The one that ends first
    // must be shown, whatever the order in the answer.
    const std::string promos = R"({"product_id": "late", "highlight_type": 4, "promo_end_date": )" + In(900) +
                               R"(}, {"product_id": "soon", "highlight_type": 4, "promo_end_date": )" + In(600) + "}";
    ReceiveLocal(promos);
    EXPECT_EQ(Store().timedPromoToDisplay.Val()->productId, "soon");
    Relaunch();
    ReceiveLocal(promos);
    // After the relaunch the promotion is still listed, and still first, but it is not put up for
    // display again. That it was shown before must therefore have been saved.
    EXPECT_EQ(Store().timedPromoProductDetails[0]->productId, "soon");
    EXPECT_FALSE(Store().timedPromoToDisplay.Val());
}

TEST_F(CatalogueTest, FetchesAgainWithinAMinuteOfAPromotionsEnd) {
    SceneNode::Create("Store")->AddComponent<StoreDataPreloadController>();
    RunFrames();
    // Both calls that the controller makes at the start have to be taken, or they would count as
    // untaken calls further down.
    TakeCall("game/store/get_iap_purchase_history/").Answer();
    TakeCall("game/android/get_products/")
        .Answer(R"({"local_products": [{"product_id": "sale", "product_type": 1, "promo_end_date": )" + In(10) + "}]}");
    // Stops 2 seconds before the sale ends. Nothing may be fetched yet.
    RunSeconds(8);
    EXPECT_EQ(UntakenCalls(), Ids{});
    // Runs second by second and stops at the first new call. With the 8 seconds above, it waits at
    // most 71 seconds, which is the 10 until the end, the minute allowed, and 1 to spare.
    for (int second = 0; second < 63 && UntakenCalls().empty(); ++second)
        RunSeconds(1);
    EXPECT_EQ(UntakenCalls(), Ids{"game/android/get_products/"});
}

TEST_F(CatalogueTest, KeepsOnlyTheCrossPromotionIdsThatWereWritten) {
    CrossPromoStore::Instance().UpdateLastCrossPromo(3);
    CrossPromoStore::Instance().UpdateLastCrossPromoViewed(2);
    // The server's id replaces 3 in memory but must not be written. After the relaunch, 3 is back
    // and 9 is gone.
    Receive(R"({"last_cross_promo_id": 9})");
    EXPECT_EQ(CrossPromoStore::Instance().lastCrossPromoId.Val(), 9);
    Relaunch();
    EXPECT_EQ(CrossPromoStore::Instance().lastCrossPromoId.Val(), 3);
    EXPECT_EQ(CrossPromoStore::Instance().lastCrossPromoIdViewed.Val(), 2);
}

TEST_F(CatalogueTest, AMultipleOfAPriceIsWrittenLikeThePrice) {
    const auto twice = [](const ProductPrice& price) {
        // Builds an adapter from a price alone, without product details, and asks for the price of
        // two.
        const IAPProductContentsViewAdapter adapter(nullptr, New<PlatformProduct>(ProductDefinition(), price));
        return StoreService::GetPriceMultiple(adapter, 2);
    };
    // Twice nothing keeps the text of the price. The second case must double 4.99 to 9.98 and keep
    // the dollar sign in front and both decimals.
    EXPECT_EQ(twice({"$0.00", 0, "USD"}), "$0.00");
    EXPECT_EQ(twice({"$4.99", 4.99, "USD"}), "$9.98") << "what is free tells nothing about the cents";
}

} // namespace
} // namespace Pellory
