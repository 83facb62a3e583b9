#include "engine/scene/scene_node.h"
#include "game/store/ui/offers/store_highlight_controller.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class OffersTest : public JourneyTest {
protected:
    void SetUp() override {
        JourneyTest::SetUp();
        ReceiveGameState("{}");
    }

    /// What the controller would open in its life: each life lasts from one login to the next.
    std::string Highlight() {
        const auto node = SceneNode::Create("Offers");
        node->AddComponent<StoreHighlightController>();
        RunFrames(6);
        const Ref<AbstractPromoProductDetails> promo = StoreHighlightController::highlightedPromo;
        CloseAllViews();
        node->Destroy();
        RunFrames(2);
        return promo ? promo->productId : "";
    }

    void ReceiveHighlights(const std::vector<std::string>& ids, const std::string& members = "") {
        std::string products;
        for (const std::string& id : ids)
            products += (products.empty() ? "" : ",") + (R"({"product_id": ")" + id + R"(", "product_type": 1,
                "highlight_type": 2, "highlight_sort_order": )" +
                                                         ToText(products.size()) + members + "}");
        Receive(R"({"iap_products": [)" + products + "]}");
        RunFrames(6);
    }
};

TEST_F(OffersTest, EveryHighlightHasItsTurnBeforeOneComesAgain) {
    EXPECT_EQ(Highlight(), "");
    ReceiveHighlights({"a", "b", "c"});
    std::string turns;
    for (int life = 0; life < 5; ++life)
        turns += Highlight();
    EXPECT_EQ(turns, "abcab");

    ReceiveHighlights({"a", "b"}, R"(, "promo_purchase_count": 1, "promo_max_purchase_count": 1)");
    EXPECT_EQ(Highlight(), "");
}

} // namespace
} // namespace Pellory
