/*
 * Plays purchases against a scripted server and a scripted app store, and checks that a paid order
 * stays unconfirmed until the server answers its delivery call with a JSON object. Tests that call
 * Buy first receive a catalogue, then take the delivery call and choose how it ends: answered,
 * refused, dropped or left open. Purchase callbacks collect in answers, while Unconfirmed counts
 * the orders that the app store still holds. Those orders outlive a restart, so a later run can
 * deliver them. The last tests cover refreshing the catalogue, local products and price multiples.
 */
#include "game/boot/pellory_application.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/core/stores/connectivity_store.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/store_controllers.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/purchasing/base_iap_controller.h"
#include "platform/storage/device_storage.h"
#include "runtime/text.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using Answers = std::vector<bool>;

constexpr const char* catalogueCall = "game/android/get_products/";
constexpr const char* deliveryCall = "game/android/purchase_product/";
constexpr const char* catalogue = R"({"iap_products": [{"product_id": "gems"}, {"product_id": "tea"}]})";

class PurchaseTest : public GameTest {
protected:
    // The frames let the app store look up the received products before a test tries to buy one.
    void ReceiveCatalogue() {
        Receive(catalogue);
        RunFrames(6);
    }

    // The product must already be in iapProductDetails, so ReceiveCatalogue comes first. A
    // purchase that still waits for the server leaves answers empty when this returns.
    void Buy(const std::string& productId) {
        const auto onAnswer = [this](bool successful) { answers.push_back(successful); };
        StoreService::BuyProduct(nullptr, StoreStore::Instance().iapProductDetails.At(productId), {}, onAnswer, {});
        RunFrames(3);
    }

    /// Restarts the game, and receives the catalogue again.
    void Relaunch() {
        // The application has to be stopped before SetUp starts it again. The fixture object
        // itself lives on, so answers keeps what was collected before the restart.
        StopApplication();
        SetUp();
        ReceiveCatalogue();
    }

    // Empties the list as it returns it, so each check sees only the answers since the one before.
    Answers TakeAnswers() { return std::exchange(answers, {}); }
    size_t Unconfirmed() const { return appStore.UnconfirmedOrders().size(); }

    Answers answers;
};

TEST_F(PurchaseTest, ConfirmsAnOrderOnlyAfterTheServerHasDeliveredIt) {
    ReceiveCatalogue();
    Buy("gems");
    const SentCall delivery = TakeCall(deliveryCall);
    EXPECT_TRUE(Contains(delivery.Field("signed_data").value(), "gems"));
    EXPECT_EQ(Unconfirmed(), 1);
    EXPECT_EQ(TakeAnswers(), Answers{});

    // The answer confirms the order and completes the purchase at once, with no frames run in
    // between.
    delivery.Answer(R"({"product_ids": ["gems"]})");
    EXPECT_EQ(Unconfirmed(), 0);
    EXPECT_EQ(TakeAnswers(), Answers{true});
    ExpectCall("game/store/get_iap_purchase_history/")
        .Answer(R"({"iap_purchase_history": [{"product_id": "gems", "purchase_count": 3, "price": 499}]})");
    // 3 purchases at 499 each make 1497.
    EXPECT_EQ(StoreStore::Instance().lifetimeSpend.Val(), 1497);
}

TEST_F(PurchaseTest, AnyObjectConfirmsAnOrderAndNothingElseDoes) {
    // Each case holds the server's answer, whether it counts as a delivery, and how many errors it
    // logs. The second logs an error over its contents and still confirms the order. The order of
    // the cases matters: the empty answer leaves an order behind, which the next Buy of the same
    // product delivers, so the count is back at 0 after the second case.
    const std::tuple<const char*, bool, size_t> cases[] = {
        {"", false, 1},
        {R"({"product_ids": ["gems"], "bonus_rewards": {}, "collected_rewards": 5})", true, 1},
        {"{}", true, 0},
    };
    ReceiveCatalogue();
    for (const auto& [answer, isDelivered, errors] : cases) {
        Buy("gems");
        // Buying again over the order left by the first case can log an error of its own. Dropping
        // it here keeps the count below to what the answer causes.
        log.TakeErrors();
        TakeCall(deliveryCall).Answer(answer);
        EXPECT_EQ(Unconfirmed(), isDelivered ? 0 : 1) << answer;
        EXPECT_EQ(TakeAnswers(), Answers{isDelivered}) << answer;
        EXPECT_EQ(log.TakeErrors().size(), errors) << answer;
    }
}

TEST_F(PurchaseTest, DeliversAtTheNextStartWhatTheServerRefusedOrNeverAnswered) {
    ReceiveCatalogue();
    Buy("gems");
    const SentCall first = TakeCall(deliveryCall);
    first.Refuse("Down for maintenance");
    EXPECT_EQ(TakeAnswers(), Answers{false});
    EXPECT_EQ(log.TakeErrors().size(), 1);

    Relaunch();
    // Taken but never answered, so the order enters the second restart without any word from the
    // server.
    TakeCall(deliveryCall);
    Relaunch();
    const SentCall last = TakeCall(deliveryCall);
    // Equal signed data shows that the last run delivers the original order and not a new one.
    EXPECT_EQ(last.Field("signed_data"), first.Field("signed_data"));
    last.Answer();
    EXPECT_EQ(Unconfirmed(), 0);
}

TEST_F(PurchaseTest, LooksForOldOrdersAfterEveryLoginWhateverElseFails) {
    struct Case {
        const char* answer;
        bool isListed = true;
        AppStore::Outage outage = AppStore::Outage::None;
    };
    // In turn: a catalogue without products, a refused call, products that the app store does not
    // list, and an app store that is out for a while. The old order must be found in each case,
    // although none of them ends with products to sell.
    const Case cases[] = {
        {R"({"iap_products": []})"}, {nullptr}, {catalogue, false}, {catalogue, true, AppStore::Outage::Temporary}};
    for (const auto& [answer, isListed, outage] : cases) {
        ReceiveCatalogue();
        Buy("gems");
        TakeCall(deliveryCall);
        StopApplication();
        SetUp();
        if (!isListed)
            appStore.unlisted = {"gems", "tea"};
        appStore.outage = outage;
        // This controller requests the catalogue, and the search for old orders follows once that
        // request has ended, well or badly.
        SceneNode::Create("Store")->AddComponent<StoreDataPreloadController>();
        RunFrames();
        const SentCall call = TakeCall(catalogueCall);
        answer ? call.Answer(answer) : call.Refuse("No");
        RunFrames(6);
        appStore.outage = AppStore::Outage::None;
        appStore.unlisted = {};
        // During the outage the orders could not be read either, so the delivery comes only with a
        // later attempt, which happens within a minute.
        if (outage != AppStore::Outage::None)
            RunSeconds(61);
        TakeCall(deliveryCall).Answer();
        EXPECT_EQ(Unconfirmed(), 0);
        // The next round creates its own controller, so this one has to go first.
        SceneManager::FindComponent<StoreDataPreloadController>()->Node().Destroy();
        RunFrames();
    }
    log.TakeErrors();
}

TEST_F(PurchaseTest, DeliversAfterAPauseEveryOrderThatTheServerRefused) {
    SceneNode::Create("Store")->AddComponent<StoreDataPreloadController>();
    RunFrames();
    TakeCall(catalogueCall).Answer(catalogue);
    RunFrames(6);
    for (const char* productId : {"gems", "tea"}) {
        Buy(productId);
        TakeCall(deliveryCall).Refuse("Down for maintenance");
    }
    EXPECT_EQ(Unconfirmed(), 2);

    // Resuming requests the catalogue again. Its arrival sends both refused orders, one call for
    // each, without a restart or a new purchase.
    PelloryApplication::Instance().OnApplicationResumed.Invoke();
    TakeCall(catalogueCall).Answer(catalogue);
    RunFrames(6);
    for (int order = 0; order < 2; ++order)
        TakeCall(deliveryCall).Answer();
    EXPECT_EQ(Unconfirmed(), 0);
    EXPECT_EQ(log.TakeErrors().size(), 2);
}

TEST_F(PurchaseTest, WhatWasPaidForWhileTheServerWasAwayIsPromisedAndArrivesWithTheConnection) {
    SceneNode::Create("Store")->AddComponent<StoreDataPreloadController>();
    RunFrames();
    TakeCall(catalogueCall).Answer(catalogue);
    RunFrames(6);
    std::string alert;
    // Calls the controller directly because its callback passes on the error text, whereas the
    // callback in Buy only receives a bool.
    BaseIAPController::Instance().PurchaseConsumableProduct(
        nullptr, "gems", [&](bool, IAPErrorCode, const std::string& error) { alert = error; });
    RunFrames(3);
    // A dropped call is sent again within ten seconds, so each round finds a new one to drop. The
    // loop ends when the controller gives up and reports its message.
    while (alert.empty()) {
        TakeCall(deliveryCall).Drop();
        RunSeconds(10);
    }
    EXPECT_TRUE(Contains(alert, "when the connection is back"));

    // Only three frames follow, so it is the returning connection that sends the order, not the
    // passing of time.
    ConnectivityStore::Instance().UpdateSubscriptionConnectivity(true);
    RunFrames(3);
    TakeCall(deliveryCall).Answer();
    EXPECT_EQ(Unconfirmed(), 0);
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(PurchaseTest, WhatNobodyRefusedIsDeliveredWithinAMinuteThoughTheSocketStayedUp) {
    ReceiveCatalogue();
    Buy("gems");
    // This is neither a refusal nor a JSON object. The purchase fails, but the order stays with
    // the app store and is sent again by time alone, without a connection change.
    TakeCall(deliveryCall).Answer("<html>Back soon");
    EXPECT_EQ(TakeAnswers(), Answers{false});
    RunSeconds(61);
    TakeCall(deliveryCall).Answer();
    EXPECT_EQ(Unconfirmed(), 0);
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(PurchaseTest, BuyingWhatIsBeingDeliveredWaitsForThatDelivery) {
    ReceiveCatalogue();
    Buy("gems");
    TakeCall(deliveryCall);
    Relaunch();
    const SentCall oldOrder = TakeCall(deliveryCall);
    Buy("gems");
    // The second purchase sends no delivery of its own. It joins the one already under way and
    // completes with true when that is answered.
    EXPECT_FALSE(Contains(Join(UntakenCalls(), " "), deliveryCall));
    EXPECT_EQ(TakeAnswers(), Answers{});
    oldOrder.Answer();
    EXPECT_EQ(TakeAnswers(), Answers{true});
    EXPECT_EQ(Unconfirmed(), 0);
    EXPECT_EQ(log.TakeErrors().size(), 1);
}

TEST_F(PurchaseTest, AnOldOrderDoesNotCompleteThePurchaseOfAnotherProduct) {
    ReceiveCatalogue();
    Buy("gems");
    TakeCall(deliveryCall);
    Relaunch();
    const SentCall oldOrder = TakeCall(deliveryCall);

    Buy("tea");
    const SentCall ownOrder = TakeCall(deliveryCall);
    // Two deliveries are in flight here. The answer for the gems must leave the purchase of tea
    // waiting for its own.
    oldOrder.Answer();
    EXPECT_EQ(TakeAnswers(), Answers{});
    ownOrder.Answer();
    EXPECT_EQ(TakeAnswers(), Answers{true});
}

TEST_F(PurchaseTest, WhatAwaitsApprovalHoldsUpNoOtherPurchaseAndArrivesLater) {
    ReceiveCatalogue();
    appStore.needsApproval = true;
    Buy("tea");
    // A purchase that awaits approval is answered with false straight away, which frees the next
    // purchase to begin.
    EXPECT_EQ(TakeAnswers(), Answers{false});
    appStore.needsApproval = false;
    Buy("gems");
    TakeCall(deliveryCall).Answer();
    EXPECT_EQ(TakeAnswers(), Answers{true});

    // Approval turns the waiting purchase into an order, which is delivered although its callback
    // was answered long ago.
    appStore.DecideApproval(true);
    RunFrames(2);
    EXPECT_TRUE(Contains(TakeCall(deliveryCall).Field("signed_data").value(), "tea"));
}

TEST_F(PurchaseTest, BuyingAnUndeliveredProductAgainDeliversItsOrder) {
    ReceiveCatalogue();
    Buy("gems");
    TakeCall(deliveryCall).Refuse("Try again");
    Buy("gems");
    // Still 1: the second purchase takes up the existing order instead of adding another.
    EXPECT_EQ(Unconfirmed(), 1);
    TakeCall(deliveryCall).Answer();
    // The inner parentheses keep the macro from splitting the braces at their comma. The false
    // comes from the refusal, the true from the second purchase.
    EXPECT_EQ(TakeAnswers(), (Answers{false, true}));
    EXPECT_EQ(Unconfirmed(), 0);
    EXPECT_EQ(log.TakeErrors().size(), 2);
}

TEST_F(PurchaseTest, AnOrderThatTheAppStoreCannotFindJustNowIsDeliveredLater) {
    ReceiveCatalogue();
    Buy("gems");
    TakeCall(deliveryCall).Refuse("Try again");
    // The app store still holds the order but cannot look it up now, so the second purchase fails
    // as well. The order goes out within a minute after the outage.
    appStore.outage = AppStore::Outage::Temporary;
    Buy("gems");
    EXPECT_EQ(TakeAnswers(), (Answers{false, false}));
    appStore.outage = AppStore::Outage::None;
    RunSeconds(61);
    TakeCall(deliveryCall).Answer();
    EXPECT_EQ(Unconfirmed(), 0);
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(PurchaseTest, EveryFailureCompletesOnceAndLetsTheNextPurchaseBegin) {
    // Three different failures follow: an unlisted product, a cancelled purchase and an unreadable
    // receipt. Three answers in all show that each one completed exactly once and blocked nothing
    // after it.
    appStore.unlisted = {"tea"};
    ReceiveCatalogue();
    Buy("tea");
    appStore.nextFailure = PurchaseFailureReason::UserCancelled;
    Buy("gems");
    appStore.garblesReceipts = true;
    Buy("gems");
    EXPECT_EQ(TakeAnswers(), (Answers{false, false, false}));

    appStore.garblesReceipts = false;
    Buy("gems");
    Buy("gems");
    EXPECT_EQ(TakeAnswers(), Answers{false}) << "the second, while the first is in flight";
    TakeCall(deliveryCall).Answer();
    EXPECT_EQ(TakeAnswers(), Answers{true});
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(PurchaseTest, AnAppStoreThatCannotReadOrWriteItsOrdersFailsEachPurchaseOnce) {
    const std::filesystem::path orders = DeviceStorage::DataFolder() / "app_store_orders.json";
    ReceiveCatalogue();
    // A link that points to itself cannot be opened, so reading and writing the orders both fail.
    // The file must not exist yet, or creating the link would throw.
    std::filesystem::create_symlink(orders, orders);
    Buy("gems");
    Buy("tea");
    EXPECT_EQ(TakeAnswers(), (Answers{false, false}));
    // Removes the link itself, so the app store can write a real file for the next purchase.
    std::filesystem::remove(orders);

    Buy("gems");
    const SentCall delivery = TakeCall(deliveryCall);
    // The order is already stored, so its file is moved aside before the link takes its place.
    // Confirming then fails, yet the buyer is told of success because the server has delivered.
    std::filesystem::rename(orders, orders.string() + ".away");
    std::filesystem::create_symlink(orders, orders);
    delivery.Answer();
    EXPECT_EQ(TakeAnswers(), Answers{true}) << "it has been delivered, and the server will say so again";
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(PurchaseTest, ARefreshEndsForAllWhoAskedWhateverFails) {
    const auto expectRefreshToEnd = [&](const char* answer) {
        int completions = 0;
        StoreService::Refresh([&] { ++completions; });
        StoreService::Refresh([&] { ++completions; });
        const SentCall call = TakeCall(catalogueCall);
        // Both refreshes share one call: after it has been taken, none is left.
        EXPECT_TRUE(UntakenCalls().empty());
        answer ? call.Answer(answer) : call.Refuse("No");
        RunFrames(6);
        EXPECT_EQ(completions, 2);
        EXPECT_FALSE(StoreStore::Instance().isRefreshing.Val());
    };
    expectRefreshToEnd(nullptr);
    expectRefreshToEnd("{}");
    appStore.outage = AppStore::Outage::Temporary;
    expectRefreshToEnd(catalogue);
    appStore.outage = AppStore::Outage::None;
    appStore.unlisted = {"gems", "tea"};
    expectRefreshToEnd(catalogue);
    // The four failing rounds log three errors between them.
    EXPECT_EQ(log.TakeErrors().size(), 3);

    appStore.unlisted = {};
    expectRefreshToEnd(catalogue);
    EXPECT_EQ(StoreStore::Instance().nativeProducts.Count(), 2);
}

TEST_F(PurchaseTest, SellsLocalProductsInQuantitiesUnlessSwitchedOff) {
    Receive(R"({"local_products": [{"product_id": "scone"}]})");
    // Success and failure arrive through separate callbacks, so each adds its own value to
    // answers. With the switch off, the failure comes at once, without a server answer.
    const auto buy = [&] {
        StoreService::BuyProduct(
            nullptr, StoreStore::Instance().localStoreProductDetails.At("scone"),
            [&](const Ref<RewardCollectingPacket>&) { answers.push_back(true); }, {}, [&] { answers.push_back(false); },
            3);
    };
    ReceiveConfig(R"({"store_points_purchases_enabled": true})");
    buy();
    ExpectCall("game/purchase/buy_local_store_product/", {{"product_id", "scone"},
                                                          {"product_count", 3},
                                                          {"with_mail_receipt", false},
                                                          {"include_all_highlight_promos", true}})
        .Answer();
    ReceiveConfig(R"({"store_points_purchases_enabled": false})");
    buy();
    EXPECT_EQ(TakeAnswers(), (Answers{true, false}));
}

TEST_F(PurchaseTest, WritesAMultipleOfAPriceAsTheAppStoreWould) {
    // The multiple keeps the pattern of the given text: where the currency stands, the decimal
    // sign, the grouping and the no-break spaces. Twice 1299.5 is 2599, written with two decimals
    // like the original. A price text without digits offers no pattern, so the result is empty.
    const std::pair<ProductPrice, const char*> cases[] = {
        {{"$4.99", 4.99, "USD"}, "$9.98"},
        {{"1\u00A0299,50\u00A0kr", 1299.5, "SEK"}, "2\u00A0599,00\u00A0kr"},
        {{"Free", 0, "GBP"}, ""},
    };
    for (const auto& [price, doubled] : cases) {
        const IAPProductContentsViewAdapter adapter(nullptr, New<PlatformProduct>(ProductDefinition(), price));
        EXPECT_EQ(StoreService::GetPriceMultiple(adapter, 2), doubled);
    }
}

} // namespace
} // namespace Pellory
