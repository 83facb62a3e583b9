/*
 * Tests buying in the store: prices, limits, cooldowns, perks, subscriptions and offers that come
 * and go. The fixture sends purchases as calls to the server, and the tests compare the answers
 * with the player's saved state. What the catalogue shows depends on that state, so tests first
 * shape it and then ask for the catalogue again.
 */
#include "localserver/core/world.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

/// Saved data of a player to whom the server has introduced all kinds of offers.
constexpr const char* offersAreKnown = R"({"user_requirements": {"924": {"requirement_id": 924, "level": 1},
                                                                 "926": {"requirement_id": 926, "level": 1}}})";

class LocalServerStore : public LocalServerGame {
protected:
    /// Lets offers appear. By default, `TestServer` prevents this for new players.
    void AllowOffers() {
        // Drops the whole of `store_dealings`, purchase counts included, so call this before a
        // test buys anything.
        server.WithState([](State& state) { Player(state, 1).Saved().Remove("store_dealings"); });
    }

    Value Buy(const std::string& product, int64_t count = 1) {
        return Post("purchase/buy_local_store_product/", {{"product_id", product}, {"product_count", count}});
    }

    Value BuyWithRealMoney(const std::string& product) {
        // The receipt travels as JSON text inside the request. The counter gives each purchase in
        // a test an order id of its own: "1", then "2" and so on.
        const DictionaryRef receipt{{"order_id", ToText(++orders)}, {"product_id", product}};
        return Post("android/purchase_product/", {{"signed_data", Json::Write(receipt)}, {"signature", "pretend"}});
    }

    Value Catalogue() { return Post("android/get_products/", {}); }

    /// Returns the product with this id, or null if the answer doesn't contain it.
    static Value Find(const Value& answer, const std::string& id) {
        for (const char* list : {"iap_products", "local_products"}) {
            // A missing list counts as empty, so an answer without products yields null instead of
            // failing.
            for (const Value& product : answer.Get(list).AsOrDefault<ListRef>()) {
                if (product.Get("product_id") == Value(id))
                    return product;
            }
        }
        return {};
    }

    int64_t Points() { return server.Saved("bank_account.points").As<int64_t>(); }

private:
    int orders = 0;
};

TEST_F(LocalServerStore, SellsSeveralAtOnceAndRefusesWithoutCharging) {
    server.ChangePlayer(R"({"bank_account": {"points": 1000}})");
    const Value bought = Buy("pellory.speedup", 3);
    EXPECT_EQ(bought.Get("collected_rewards").AsList()[0].Get("amount"), 3);
    // The player begins with 5 of item 101. Three more cost 5 gems each, so 1000 - 15 leaves 985.
    EXPECT_EQ(server.Saved("user_items.101.count"), 5 + 3);
    EXPECT_EQ(Points(), 985);

    // This attempt must come before `SetLivingRoom(2)`, because its refusal has to name the Living
    // Room.
    const Value locked = Buy("pellory.scooter");
    server.SetLivingRoom(2);
    const int64_t before = Points();
    // Braces evaluate their elements in order, so these purchases are all made before the loop
    // looks at the messages. At 5 gems apiece, INT64_MAX speedups would cost more than an
    // `int64_t` can hold, so that count has a refusal of its own, apart from the one for too few
    // gems.
    const std::pair<Value, const char*> refusals[] = {
        {Buy("pellory.hedgehog", 2), "there's a limit"},
        {locked, "Living Room"},
        {Buy("pellory.speedup", 0), "more than one of this product"},
        {Buy("pellory.speedup", INT64_MAX), "so many of this product"},
        {Buy("pellory.coins", 1'000'000), "enough Gems"},
        {Buy("pellory.desk", 101), "enough Gems"},
        {Buy("pellory.video_gems", 2), "more than one of this product"},
        {Buy("pellory.points_100"), "isn't in the Store"},
        {Buy("pellory.unheard_of"), "isn't in the Store"},
    };
    for (const auto& [answer, message] : refusals)
        EXPECT_THAT(answer.Get("exception").ToString(), HasSubstr(message));
    EXPECT_EQ(Points(), before);
}

TEST_F(LocalServerStore, AGiftNeedsItsCooldownAndAVideoCostsNothingElse) {
    const Value taken = Find(Buy("pellory.gift"), "pellory.gift");
    EXPECT_EQ(taken.Get("promo_purchase_cooldown_end_date").As<int64_t>() -
                  taken.Get("promo_purchase_cooldown_start_date").As<int64_t>(),
              300);
    EXPECT_THAT(Buy("pellory.gift").ToString(), HasSubstr("later"));
    Wait(300);
    EXPECT_TRUE(Buy("pellory.gift").Get("exception").IsNull());
    Buy("pellory.video_gems");
    EXPECT_EQ(Points(), 205);
}

TEST_F(LocalServerStore, PerksAddUpAndNoOthersAreTakenForAPartOfThePurchase) {
    server.SetLivingRoom(2);
    const Value bought = Buy("pellory.desk", 2);
    EXPECT_EQ(bought.Get("collected_rewards").AsList().Count(), 2);
    const DictionaryRef held = bought.Get("user_requirements").AsDictionary();
    // Two desks bring two rewards but a single requirement, whose time adds up: 2 * 86400 = 172800
    // seconds from `last_updated`. Its level stays at 1. Comparing the complete list of keys also
    // catches other requirements that are wrongly reported as part of the purchase.
    EXPECT_EQ(held.Keys(), std::vector<std::string>{"901"});
    EXPECT_EQ(held.At("901").Get("expiry_date").As<int64_t>() - held.At("901").Get("last_updated").As<int64_t>(),
              2 * 86400);
    EXPECT_EQ(held.At("901").Get("level"), 1);
}

TEST_F(LocalServerStore, ASubscriptionBringsABuilderUntilItExpires) {
    const auto renovate = [&](int land) {
        return Post("city/start_building_construction/",
                    {{"land_id", land}, {"building_id", land}, {"building_level", 2}});
    };
    // Keeps the only builder busy, so that work on land 2 can start only with a second one.
    renovate(1);
    EXPECT_THAT(renovate(2).ToString(), HasSubstr("builders are busy"));
    const Value bought = BuyWithRealMoney("pellory.second_builder");
    EXPECT_FALSE(bought.Get("user_subscriptions").Get("pellory.second_builder").IsNull());
    EXPECT_FALSE(renovate(2).Get("constructions").Get("2").IsNull());
    const Value history = Post("store/get_iap_purchase_history/", {}).Get("iap_purchase_history");
    EXPECT_EQ(Json::Write(history), R"([{"product_id":"pellory.second_builder","purchase_count":1,"price":499}])");
}

TEST_F(LocalServerStore, AnOfferWaitsForItsPlayerAndIsDeliveredOncePaidEvenIfItHasEnded) {
    constexpr const char* offer = "pellory.growth_offer";
    AllowOffers();
    EXPECT_TRUE(Find(Catalogue(), offer).IsNull());
    // While the offer is held back, the catalogue names the condition that is still missing.
    // `offersAreKnown` then meets it with requirement 926 at level 1.
    EXPECT_THAT(Json::Write(Catalogue().Get("locked_promo_prerequisites")), HasSubstr(R"({"ge":["926",1]})"));
    server.ChangePlayer(offersAreKnown);
    const Value record = Find(Catalogue(), offer);
    EXPECT_EQ(record.Get("promo_end_date").As<int64_t>() - record.Get("promo_start_date").As<int64_t>(), 900);
    Wait(900);
    EXPECT_TRUE(Find(Catalogue(), offer).IsNull());
    // The offer ran for 900 seconds and has left the catalogue, yet a payment must still bring the
    // goods: 750 gems on top of the player's 200.
    EXPECT_EQ(BuyWithRealMoney(offer).Get("product_ids"), ListRef{offer});
    EXPECT_EQ(Points(), 200 + 750);
}

TEST_F(LocalServerStore, OffersNothingThatThePlayerCannotUse) {
    struct Case {
        const char* product;
        const char* useless;
        int livingRoom = 5;
    };
    const Case cases[] = {
        {"pellory.second_builder", R"({"user_lands": {"1": {"building_level": 4}}})", 3},
        {"pellory.desk", R"({"user_requirements": {"305": {"requirement_id": 305, "level": 1}}})"},
        {"pellory.builders_tea", R"({"user_lands": {"1": {"building_level": 8}, "2": {"building_level": 5},
                                                    "3": {"building_level": 5}, "4": {"building_level": 5}}})"},
        {"pellory.hedgehog", R"({"user_items": {"614": {"counter_unit_id": 614, "count": 1}}})"},
        {"pellory.starter_bundle", R"({"store_dealings": {"pellory.starter_bundle": {"count": 1}}})"},
        {"pellory.crew_picnic", R"({"group_info": null})"},
    };
    server.JoinCrew(1);
    for (const auto& [product, useless, livingRoom] : cases) {
        // The patches pile up from case to case, because the player stays the same, so each case
        // first sets its own level. The first one needs 3, because its patch raises land 1, the
        // Living Room, to 4, and the product must vanish through that.
        server.SetLivingRoom(livingRoom);
        EXPECT_FALSE(Find(Catalogue(), product).IsNull()) << product;
        server.ChangePlayer(useless);
        EXPECT_TRUE(Find(Catalogue(), product).IsNull()) << product;
    }
}

TEST_F(LocalServerStore, DescribesTheContentsOfEveryProduct) {
    AllowOffers();
    server.ChangePlayer(offersAreKnown);
    server.JoinCrew(1);
    server.SetLivingRoom(3);
    // One level may not show every product. The second builder, for example, is there at level 3
    // but gone at level 4. Each record is therefore taken from the catalogue for level 5 or,
    // failing that, from the one for level 3.
    const Value earlier = Catalogue();
    server.SetLivingRoom(5);
    const Value catalogue = Catalogue();
    for (const auto& [id, product] : World::Setting("products").AsDictionary()) {
        SCOPED_TRACE(id);
        const Value later = Find(catalogue, id);
        const Value record = later.IsNull() ? Find(earlier, id) : later;
        EXPECT_EQ(record.Get("reward_descriptions").AsList().Count(), product.Get("contents").AsList().Count());
        EXPECT_TRUE(
            World::Setting("store_categories").AsDictionary().Contains(record.Get("sorting_category").ToString()));
        // A product has either `costs` or an entry in `prices`. The two null tests must differ, so
        // having both or neither fails.
        EXPECT_NE(record.Get("costs").IsNull(), World::Setting("prices").Get(id).IsNull());
    }
}

} // namespace
} // namespace LocalServer
