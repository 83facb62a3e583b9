/*
 * Buys products while calls, answers, sockets or the whole game are interrupted, and checks on the
 * server that payment and goods still match. A fault is injected before the purchase, so that it
 * hits the purchase call. Orders for real money must be completed after the next launch, and
 * purchases with gems are compared by the balances before and after. Each test plays all its cases
 * in one game, so every case measures from the balance it finds.
 */
#include "app/launch_settings.h"
#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "net/remote_client.h"
#include "tests/launch/goods.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr const char* deliveryPath = "game/android/purchase_product/";
constexpr const char* productId = "pellory.points_100";

class PaidOrders : public LaunchTest {
protected:
    // Waits for the products first, because their details are looked up by id. No callbacks are
    // passed, as these tests judge a purchase by the server's balance and the open orders.
    void Buy() {
        Await([] { return StoreStore::Instance().nativeProducts.Contains(productId); });
        StoreService::BuyProduct(nullptr, StoreStore::Instance().iapProductDetails.At(productId), {}, {}, {});
    }

    int64_t Points() { return server.Saved("bank_account.points").As<int64_t>(); }
};

TEST_F(PaidOrders, AreDeliveredExactlyOnceWhereverTheyAreInterrupted) {
    struct Case {
        const char* interruption;
        std::optional<Fault> fault;
        double secondsBeforeQuitting;
    };
    // The seconds decide how far an order gets before the game quits. With 0 it quits at once,
    // while the lost calls get 3 seconds.
    const Case cases[] = {
        {"quit before the order was heard of", {}, 0},
        {"quit before the server was asked", Fault::Delay(), 1},
        {"the call was lost", Fault::Drop(), 3},
        {"the server failed", Fault::Refuse("Down for maintenance"), 1},
        {"the answer was lost", Fault::DropInBody(), 3},
        {"the answer was empty", Fault::Answer(200), 1},
        {"no interruption", {}, 1},
    };
    StartNewGame();
    for (const auto& [interruption, fault, seconds] : cases) {
        SCOPED_TRACE(interruption);
        const int64_t before = Points();
        if (fault)
            server.Inject(deliveryPath, *fault);
        Buy();
        Play(seconds);
        Quit();
        // A fault that hasn't been used up must not hit the delivery after the next launch.
        server.ClearFaults();

        Launch();
        AwaitGame();
        // An order stays unconfirmed until the client has finished with it, so an empty list means
        // that no further delivery is due.
        Await([&] { return appStore.UnconfirmedOrders().empty(); });
        // Starting from 500, the balance must be 600. With 500 the order was lost, and with 700 it
        // was delivered twice.
        EXPECT_EQ(Points(), before + 100);
    }
    log.TakeErrors();
}

/// Buys a product for 5 gems, while connections, calls or answers get lost.
class SpentGems : public LaunchTest {
protected:
    static constexpr const char* purchasePath = "game/purchase/buy_local_store_product/";
    static constexpr int price = 5;

    struct Purse {
        int64_t gems = 0;
        int64_t speedups = 0;
    };

    // The outcome is counted in `bought` or `failed`. The callbacks hold a pointer to the test, so
    // it must outlive the purchase.
    void Buy() {
        Await([] { return StoreStore::Instance().localStoreProductDetails.Contains("pellory.speedup"); });
        StoreService::BuyProduct(
            nullptr, StoreStore::Instance().localStoreProductDetails.At("pellory.speedup"),
            [this](const Ref<RewardCollectingPacket>&) { ++bought; }, {}, [this] { ++failed; });
    }

    void BuyUntilItIsThere() {
        // The counter keeps growing throughout a test, so success means that it rises above its
        // value before this purchase.
        const int before = bought;
        Buy();
        Await([&] { return bought > before; });
    }

    Purse PlayerBalances() {
        return {server.Saved("bank_account.points").As<int64_t>(), server.Saved("user_items.101.count").As<int64_t>()};
    }

    // Checks both sides of the trade. For a count of 2, the player must have 10 gems less and 2
    // speedups more.
    void ExpectPurchasesSince(const Purse& before, int count) {
        const Purse now = PlayerBalances();
        EXPECT_EQ(before.gems - now.gems, count * price);
        EXPECT_EQ(now.speedups - before.speedups, count);
    }

    int bought = 0;
    int failed = 0;
};

TEST_F(SpentGems, AreNeverSpentTwiceOnAServerThatServesEveryCallAnew) {
    // Set before the game starts, so that the client never gets to rely on the keys. Without them,
    // a repeated call would count as a new purchase.
    LaunchSettings::serverConfiguration->idempotencyKeysEnabled = false;
    StartNewGame();
    // Each number tells how many purchases the server has carried out. Only when the answer breaks
    // off in its body has the player already paid.
    const std::pair<Fault, int> losses[] = {{Fault::Drop(), 0}, {Fault::DropInBody(), 1}, {Fault::Garble(), 0}};
    for (const auto& [fault, purchases] : losses) {
        const Purse before = PlayerBalances();
        const int callsBefore = CountRequests(purchasePath);
        server.Inject(purchasePath, fault);
        Buy();
        // Leaves plenty of time for a second call, which the count below would reveal.
        Play(60);
        EXPECT_EQ(CountRequests(purchasePath), callsBefore + 1);
        ExpectPurchasesSince(before, purchases);
        player.Tap("Okay");
    }
    // All three losses are reported as failures, even the one in which the server has delivered
    // the product.
    EXPECT_EQ(failed, 3);
    EXPECT_THAT(GoodsAtOdds(server), testing::IsEmpty()) << "the player sees what has become of it";
    log.TakeErrors();
}

TEST_F(SpentGems, BuyOneThingWhateverIsLostAndWheneverThatHappens) {
    struct Loss {
        const char* what;
        std::optional<Fault> fault;
        int times = 1;
    };
    const Loss losses[] = {
        {"nothing", {}},
        {"the call", Fault::Drop()},
        {"the call, again and again", Fault::Drop(), 5},
        {"its answer", Fault::DropInBody()},
        {"its answer, again and again", Fault::DropInBody(), 5},
        {"the server, for a while", Fault::Answer(503, "<html>Back soon"), 5},
        {"the sense of an answer", Fault::Garble(), 2},
        {"the socket", {}},
    };
    // Each function runs right after the purchase has begun, and decides what happens to the game
    // while the loss is being dealt with.
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"while playing", [] {}},
        {"during a pause",
         [&] {
             FrameLoop::SetPaused(true);
             // The pause must have closed the connections before time is skipped, so that the
             // purchase has to recover from that too.
             EXPECT_TRUE(RunUntil([&] { return server.CountSockets() == 0; }));
             Skip(300);
             FrameLoop::SetPaused(false);
         }},
        {"before a restart",
         [&] {
             Play(1);
             Quit();
             server.ClearFaults();
             Launch();
             AwaitGame();
         }},
    };
    StartNewGame();
    // Three moments with eight losses each make 24 rounds. Two purchases of 5 gems per round cost
    // 240 gems, so the player can't run out.
    server.ChangePlayer(R"({"bank_account": {"points": 10000}})");
    for (const auto& [when, pass] : moments) {
        for (const auto& [what, fault, times] : losses) {
            SCOPED_TRACE(std::string(what) + " " + when);
            const Purse before = PlayerBalances();
            const int boughtBefore = bought;
            if (fault)
                server.Inject(purchasePath, *fault, times);
            Buy();
            // Comparing with a `std::string` compares the characters. Two plain pointers would be
            // compared by address.
            if (what == std::string("the socket"))
                server.DropSockets();
            pass();
            // A restart can interrupt the purchase, and the client doesn't repeat it afterwards. So if the product is
            // missing, the player buys it again.
            const bool hasLeft = when == std::string("before a restart");
            if (!hasLeft)
                Await([&] { return bought > boughtBefore; });
            else if (PlayerBalances().speedups == before.speedups)
                BuyUntilItIsThere();
            ExpectPurchasesSince(before, 1);

            // A second purchase must count as a new one, and not be taken for a repetition of the
            // first.
            BuyUntilItIsThere();
            ExpectPurchasesSince(before, 2);
            // The next round must begin with a working connection, or its loss would mix with the
            // aftermath of this one.
            Await([] { return PelloryApplication::Instance().GetRemoteClient().IsSubscribing(); });
        }
    }
    EXPECT_EQ(failed, 0);
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
