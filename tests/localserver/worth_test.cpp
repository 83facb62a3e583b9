#include "localserver/core/world.h"
#include "localserver/store/catalogue.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <gmock/gmock.h>

#include <map>

// Tests whether offers are worth their price, and whether better results bring better rewards. The worth of a thing is
// what the shop asks for it, in gems.

namespace LocalServer {
namespace {

using testing::HasSubstr;

constexpr int loyaltyGift = 2;

Value Products() {
    return World::Setting("products");
}

Value PricesInCents() {
    return World::Setting("prices");
}

bool IsBagOfGems(std::string_view productId) {
    return productId.starts_with("pellory.points_");
}

double WorthOf(const Reward& reward) {
    const auto amount = static_cast<double>(reward.amount);
    const auto price = [](const Value& item) { return item.Get("points_cost").AsOr(0.0); };
    switch (reward.type) {
    case RewardType::Points: return amount;
    case RewardType::Item: return amount * price(World::RequireRow("items", reward.id));
    case RewardType::Resource: {
        // The items 201 to 204 are containers of resources, such as a purse of coins. Item 201 contains resource 1, and
        // so on.
        const Value& container = World::RequireRow("items", 200 + reward.id);
        return amount * price(container) / container.Get("value").As<double>();
    }
    // In the offers and rewards of these tests, the only requirement is a borrowed desk. Returns its price in the shop.
    case RewardType::Requirement:
        return Products().Get("pellory.desk").Get("costs").AsList()[0].Get("amount").As<double>();
    default: return 0;
    }
}

double WorthOf(const std::vector<Reward>& rewards) {
    double worth = 0;
    for (const Reward& reward : rewards)
        worth += WorthOf(reward);
    return worth;
}

double WorthOfRewards(const Value& record) {
    double worth = 0;
    for (const Value& reward : record.Get("rewards").AsList())
        worth += WorthOf(Reward::Read(reward));
    return worth;
}

/// Returns the most gems that a reward can bring. This includes the gems in chests, and in the chests that the player
/// gets for collecting keys.
double GemsIn(const Reward& reward);

double GemsInChest(int id) {
    double gems = 0;
    for (const Value& entry : World::RequireRow("clan_chests", id).Get("reward_descriptions").AsList())
        gems += GemsIn({entry.Get("reward_type").As<RewardType>(), entry.Get("reward_asset_id").As<int>(),
                        entry.Get("max_count").As<int64_t>()});
    return gems;
}

double GemsIn(const Reward& reward) {
    const auto amount = static_cast<double>(reward.amount);
    switch (reward.type) {
    case RewardType::Points: return amount;
    case RewardType::SharedClanChest: return amount * GemsInChest(reward.id);
    case RewardType::ClanChestKeys:
        return amount * GemsInChest(loyaltyGift) / World::Setting("config").Get("keys_for_clan_chest").As<double>();
    default: return 0;
    }
}

/// Returns how many gems this money buys, at the rate of the best bag of gems that costs as much or less.
double GemsInBagsFor(int cents) {
    double most = 0;
    for (const auto& [id, price] : PricesInCents().AsDictionary()) {
        if (IsBagOfGems(id) && price.As<int>() <= cents)
            most = std::max(most, WorthOf(ContentsOf(Products().Get(id))) * cents / price.As<int>());
    }
    return most;
}

/// Returns the text on the badge of a product that is worth this many times its price. This is a factor, such as "2x",
/// or a discount, such as "50%".
std::string BadgeFor(const Value& product, double timesTheWorth) {
    const bool isOff = product.Get("style").Get("show_macaron_off_text").AsOr(false);
    return isOff ? Format("{0}%", 100 - 100 / timesTheWorth) : Format("{0}x", timesTheWorth);
}

TEST(LocalServerWorth, AnOfferIsWorthMoreThanPlainGemsAndKeepsWhatItsBadgePromises) {
    for (const auto& [id, price] : PricesInCents().AsDictionary()) {
        const Value& product = Products().Get(id);
        // Subscriptions are left out, because they also bring benefits that aren't in their contents.
        if (IsBagOfGems(id) || !product.Get("subscription_seconds").IsNull())
            continue;
        const double badge = product.Get("value_badge").AsOr(1.0);
        EXPECT_GT(WorthOf(ContentsOf(product)), badge * GemsInBagsFor(price.As<int>())) << id;
        EXPECT_EQ(product.Get("style").Get("promo_tag_text").AsOrDefault<std::string>(),
                  badge > 1 ? BadgeFor(product, badge) : "")
            << id;
    }
}

TEST(LocalServerWorth, ACardThatNamesWhatIsInAnOfferNamesItAll) {
    for (const auto& [id, product] : Products().AsDictionary()) {
        std::vector<std::string> named, contained;
        for (const Value& entry : product.Get("style").Get("rewards_list").AsOrDefault<ListRef>())
            std::erase(named.emplace_back(entry.Get("amount").AsText()), ',');
        for (const Reward& content : ContentsOf(product))
            contained.push_back(std::to_string(content.amount));
        if (!named.empty())
            EXPECT_EQ(named, contained) << id;
    }
}

TEST(LocalServerWorth, TheBiggerTheBagOfGemsTheBetterTheDeal) {
    double smallest = 0, last = 0;
    for (const auto& [id, price] : PricesInCents().AsDictionary()) {
        if (!IsBagOfGems(id))
            continue;
        const double perCent = WorthOf(ContentsOf(Products().Get(id))) / price.As<double>();
        EXPECT_GT(perCent, last) << id;
        last = perCent;
        smallest = smallest > 0 ? smallest : perCent;
        if (const Value& badge = Products().Get(id).Get("value_badge"); !badge.IsNull())
            EXPECT_NEAR(perCent / smallest, badge.As<double>(), 0.02) << id;
    }
}

TEST(LocalServerWorth, NothingThatIsBoughtGivesBackWhatItCost) {
    for (const auto& [id, product] : Products().AsDictionary()) {
        double price = 0, gems = 0;
        for (const Value& cost : product.Get("costs").AsOrDefault<ListRef>())
            price += WorthOf({cost.Get("cost_type").As<RewardType>(), cost.Get("cost_id").As<int>(),
                              cost.Get("amount").As<int64_t>()});
        for (const Reward& content : ContentsOf(product))
            gems += GemsIn(content);
        if (price > 0)
            EXPECT_LT(gems, price) << id;
    }
    for (const auto& [id, contest] : World::Table("competitions").AsDictionary()) {
        const Value& invitation =
            Products().Get(contest.Get("properties").Get("unlock_product_id").AsOrDefault<std::string>());
        double gems = 0;
        for (const Value& level : contest.Get("rewards").Get("1").AsList()) {
            for (const Value& reward : level.Get("rewards").AsList())
                gems += GemsIn(Reward::Read(reward));
        }
        if (!invitation.IsNull())
            EXPECT_LT(gems, invitation.Get("costs").AsList()[0].Get("amount").As<double>()) << id;
    }
    for (const auto& [id, products] : World::Table("equipment_products").AsDictionary()) {
        for (const auto& [productId, product] : products.AsDictionary()) {
            const std::string rarity = product.Get("c_progression").ToString();
            const Value& curve = World::Table("equipment_sell_value_2d_curves").Get("by_rarity").Get(rarity);
            const Value& back = World::Table("equipment_sell_value_1d_curves")
                                    .Get(curve.Get("sell_value_1d_curve_id").AsText())
                                    .Get("1")
                                    .AsList()[0];
            EXPECT_LT(WorthOf(Reward::Read(back)), WorthOf(Reward::Read(product.Get("costs").AsList()[0]))) << id;
        }
    }
}

TEST(LocalServerWorth, TheRarerAnErrandTheLongerItTakesAndTheMoreItPays) {
    const auto rarityOf = [](const Value& errand) { return errand.Get("quest").Get("rarity").As<int>(); };
    for (const auto& [pool, errands] : World::Setting("errands").AsDictionary()) {
        for (const Value& rarer : errands.AsList()) {
            for (const Value& other : errands.AsList()) {
                if (rarityOf(rarer) <= rarityOf(other))
                    continue;
                SCOPED_TRACE(Format("{0} and {1}", rarer.Get("quest").Get("title"), other.Get("quest").Get("title")));
                EXPECT_GT(rarer.Get("duration").As<int>(), other.Get("duration").As<int>());
                EXPECT_GT(WorthOfRewards(rarer), WorthOfRewards(other));
            }
        }
    }
}

TEST(LocalServerWorth, TheRarerFurnitureIsTheMoreItCosts) {
    std::map<int, std::vector<double>> prices;
    for (const auto& [id, products] : World::Table("equipment_products").AsDictionary()) {
        for (const auto& [productId, product] : products.AsDictionary())
            prices[product.Get("c_progression").As<int>()].push_back(
                WorthOf(Reward::Read(product.Get("costs").AsList()[0])));
    }
    for (int rarity = 2; rarity <= 3; ++rarity)
        EXPECT_GT(std::ranges::min(prices[rarity]), std::ranges::max(prices[rarity - 1])) << rarity;
}

TEST(LocalServerWorth, NoStarOfAContestIsWorthLessThanTheOneBefore) {
    for (const auto& [id, contest] : World::Table("competitions").AsDictionary()) {
        double last = 0;
        for (const Value& level : contest.Get("rewards").Get("1").AsList()) {
            if (level.Get("threshold_type") != Value(1))
                continue;
            const double worth = WorthOfRewards(level);
            EXPECT_GE(worth, last) << id;
            last = worth;
        }
    }
}

TEST(LocalServerWorth, EveryRazezeCanComeToTheLastRank) {
    // Every hero's shards must be among the rewards that players can win again and again. These are the rewards of the
    // contests, and of the last medal in the Lane Games.
    const std::string rewards =
        Json::Write(World::Table("competitions")) + Json::Write(World::RequireRow("story_quest_stages", 1003));
    for (const std::string& hero : World::Table("hero_ranks").AsDictionary().Keys())
        EXPECT_THAT(rewards, HasSubstr(Format(R"("reward_type":8,"reward_id":{0},)", hero)));
}

} // namespace
} // namespace LocalServer
