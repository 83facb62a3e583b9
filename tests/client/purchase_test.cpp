/*
 * Buys the same product under seven kinds of interruption and checks that each order pays out
 * once. Every case buys, plays for a while, quits and launches again, and the relaunched game has
 * to settle whatever order is still open. All cases share one player, so each compares with the
 * balance it found at its own start.
 */
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr const char* deliveryPath = "game/android/purchase_product/";
constexpr const char* productId = "pellory.points_100";

class PaidOrders : public LaunchTest {
protected:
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
        // Set before buying, as the delivery request may go out at any moment afterwards.
        if (fault)
            server.Inject(deliveryPath, *fault);
        Buy();
        Play(seconds);
        Quit();
        // Only after quitting, so that the interrupted run cannot profit from a healthy server,
        // while the next one can.
        server.ClearFaults();

        Launch();
        AwaitGame();
        Await([&] { return appStore.UnconfirmedOrders().empty(); });
        // A lost order would leave the balance as it was, and one delivered twice would add 200.
        EXPECT_EQ(Points(), before + 100);
    }
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
