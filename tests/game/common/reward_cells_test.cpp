/*
 * Checks the values that the widget data factories write into the cells of rewards, costs and
 * price lists. SetUp gives the player 45 of item 101 and 1999 points, the PREMIUM currency, and
 * the expected progress, shortage and owned amounts follow from these two holdings. The factories
 * fill the dictionaries or lists that they are handed and return them, so most tests pass an empty
 * one and compare chosen members of the result.
 */
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/cost_list_widget_data_factory.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using Cells = RewardDetailWidgetDataFactory;
using enum RewardType;

/// Checks these members of `data`, and ignores any others.
void ExpectMembers(const Value& data, const DictionaryRef& members) {
    // The key is printed with a mismatch, because one call compares several members.
    for (const auto& [key, value] : members)
        EXPECT_EQ(data.AsDictionary().At(key), value) << key;
}

class RewardCellsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        Receive(R"({"user_items": {"101": {"counter_unit_id": 101, "count": 45}},
                    "bank_account": {"points": 1999, "version": 1}})");
    }
};

TEST_F(RewardCellsTest, AListResolvesItsRewardsAndReusesItsCells) {
    const DictionaryRef first, second;
    // The list is longer than the result and holds a number among its dictionaries. Filling it
    // must reuse the first two dictionaries in place and drop the three entries left over.
    const ListRef list{first, second, 7, DictionaryRef(), DictionaryRef()};
    const std::vector<Ref<Reward>> rewards{New<Reward>(ITEM, 102, 1500), New<Reward>(ITEM, 999, 1),
                                           New<Reward>(REWARD_PROXY, 1, 2)};

    // Item 999 has no details. With shouldRemoveHiddenRewards off it is looked up anyway, which
    // logs an error, but it still gets no cell, so three rewards make two cells.
    Cells::PopulateRewards(list, rewards, {.shouldRemoveHiddenRewards = false, .useSubCellIdentifiers = true});
    EXPECT_THAT(log.TakeErrors(),
                testing::ElementsAre(testing::HasSubstr("Reward Detail does not exist for this reward: (ITEM, 999)")));
    ASSERT_EQ(list.Count(), 2);
    EXPECT_TRUE(list[0].AsDictionary().IsSameAs(first) && list[1].AsDictionary().IsSameAs(second));
    ExpectMembers(first, {{"reward_amount_text", "×1.5k"},
                          {"reward_value_text", "5m"},
                          {"reward_rarity_number", 2},
                          {"sub_cell_identifier", "item_reward_cell"}});
    ExpectMembers(second, {{"has_reward_value", false}, {"sub_cell_identifier", "reward_cell"}, {"is_granted", true}});
    // The cell of the proxy opens the view of the reward it stands for, here a RESOURCE, and not
    // of the proxy itself.
    EXPECT_EQ(second.At("present_view_params").AsList()[2], Value(RESOURCE));

    // By default, rewards without details are left out, so they cause no error.
    const ListRef plain = Cells::PopulateRewards({}, rewards, {.includePresentViewParams = false});
    ASSERT_EQ(plain.Count(), 2);
    // The cell carries the very Reward object that was passed in, not a copy.
    EXPECT_EQ(plain[0].Get("reward_params").AsList()[0].As<Ref<Reward>>(), rewards[0]);
    EXPECT_TRUE(plain[0].Get("present_view_params").IsNull());
}

TEST_F(RewardCellsTest, ADescriptionShowsItsRangeOrNoAmount) {
    const auto descriptions = FromJson<std::vector<Ref<RewardDescription>>>(
        R"([{"reward_type": 3, "reward_asset_id": 101, "min_count": 2, "max_count": 5, "is_special": true},
            {"reward_type": 1, "reward_asset_id": 1}])");
    // The first description has a range from 2 to 5 and shows it as text. The second has no
    // counts, so its amount is null rather than a zero.
    const ListRef cells = Cells::PopulateRewardDescriptions({}, descriptions);
    ExpectMembers(cells[0], {{"reward_amount_text", "×" + RewardDescriptionExtension::CountText(*descriptions[0])},
                             {"is_special", true},
                             {"is_granted", false}});
    ExpectMembers(cells[1], {{"reward_amount_text", nullptr}, {"is_special", false}});

    // A reward proxy stands for different rewards at different times. At the time 1000, this one stood for coins.
    const ListRef past = Cells::PopulateRewardDescriptions(
        {}, std::vector<Ref<Reward>>{New<Reward>(REWARD_PROXY, 1, 9)}, true, false, 1000);
    ExpectMembers(past[0], {{"reward_name_text", "Coins"}, {"reward_description_amount_number", 9}});
}

/// The player can lose the rewards 1 and 2 to attackers, and can only own a limited amount of the rewards 2 and 3.
/// Nothing limits reward 4.
class CappedRewards : public AbstractRewardDetailFactory {
public:
    std::optional<Reward::Detail> GetDetail(int) const override { return Reward::Detail(); }
    RewardSortKey GetSortKey(int) const override { return {}; }
    bool IsLootable(int id) const override { return id <= 2; }
    float GetProtectedCap(int, const DictionaryRef&, const AttributeSourceFilter&) const override { return 400; }
    // A cap of -1 means that there is no limit.
    int64_t GetOwnedCap(int id, int) const override { return id == 2 || id == 3 ? 1000 : -1; }
};

TEST_F(RewardCellsTest, AnAmountIsSetAgainstTheCapThatApplies) {
    const auto capped = static_cast<RewardType>(4242);
    RewardService::RegisterRewardTypeDetailFactory(capped, New<CappedRewards>());
    // Each case holds 500 of the reward. Reward 1 is measured against the protected cap: 500 / 400
    // = 1.25. Reward 2 has both caps and is still measured against 400, but is also marked full.
    // Reward 3 has just the owned cap: 500 / 1000 = 0.5. Reward 4 has no cap, which gives the cap
    // 0 and a progress of 1.
    for (const auto& [id, isOver, isFull, progress, cap] : {std::tuple{1, true, false, 1.25, 400},
                                                            {2, true, true, 1.25, 400},
                                                            {3, false, false, 0.5, 1000},
                                                            {4, false, false, 1.0, 0}}) {
        SCOPED_TRACE(id);
        ExpectMembers(Cells::PopulateReward({}, New<Reward>(capped, id, 500), {.showOverCap = true}),
                      {{"is_reward_overcap", isOver},
                       {"is_reward_full", isFull},
                       {"reward_cap_progress", progress},
                       {"reward_cap_number", cap}});
    }
}

TEST_F(RewardCellsTest, ACostIsSetAgainstWhatIsOwned) {
    // The player owns 45 of the 30 needed, and 45 / 30 = 1.5, so the progress is not cut off at 1.
    ExpectMembers(Cells::PopulateCost({}, Cost(ITEM, 101, 30)),
                  {{"is_enough", true}, {"cost_progress_amount_text", "45 / 30"}, {"cost_progress_amount", 1.5}});
    // Amounts are rounded down. Otherwise, both the price and what the player owns would be shown as "2k".
    ExpectMembers(Cells::PopulateCost({}, Cost(PREMIUM, 1, 2000)),
                  {{"is_enough", false}, {"cost_owned_amount_text", "1.99k"}, {"cost_require_amount_text", "2k"}});
    // A price of 0 counts as paid in full, with the progress 1, instead of being used as a
    // divisor.
    ExpectMembers(Cells::PopulateCost({}, Cost(ITEM, 102, 0)), {{"is_enough", true}, {"cost_progress_amount", 1}});
}

TEST_F(RewardCellsTest, APriceListTakesTheFirstRuleThatApplies) {
    using Prices = CostListWidgetDataFactory;
    const std::vector<Ref<Cost>> costs{New<Cost>(ITEM, 101, 20), New<Cost>(PREMIUM, 1, 1500)};
    // Turns a price list into one line, so that a whole list can be compared at once. Each entry
    // gives its amount, then marks for being free, for the player owning too little and for
    // further costs that are not shown, and ends with a semicolon.
    const auto summary = [](const ListRef& entries) {
        std::string text;
        for (const Value& entry : entries)
            text += entry.Get("amount").ToString() + (entry.Get("free").As<bool>() ? " free" : "") +
                    (entry.Get("cost_owned").As<bool>() ? "" : " short") +
                    (entry.Get("has_additional_hidden_costs").AsOr(false) ? " and more" : "") + ";";
        return text;
    };
    // A ready price text replaces the costs altogether, so neither of the two appears.
    EXPECT_EQ(summary(Prices::PopulateCostListWidget(costs, 1, "$1.99")), "$1.99;");
    EXPECT_EQ(summary(Prices::PopulateCostListWidget(std::nullopt)), "");
    EXPECT_EQ(summary(Prices::PopulateCostListWidget({{New<Cost>(ITEM, 101, 0)}})), "0 free;");
    // No holding is known for this type, so the cost counts as not covered.
    EXPECT_EQ(summary(Prices::PopulateCostListWidget({{New<Cost>(RewardType(9999), 1, 5)}})), "5 short;");
    // A negative multiplier leaves the prices as they are, like a multiplier of 1.
    EXPECT_EQ(summary(Prices::PopulateCostListWidget(costs, -3)), "20;1,500;");
    // Doubled, item 101 costs 40 of the 45 owned, but 3,000 points are more than the 1,999 owned.
    EXPECT_EQ(summary(Prices::PopulateCostListWidget(costs, 2)), "40;3,000 short;");
    // Only the first cost is listed, and its entry tells that there are more.
    EXPECT_EQ(summary(Prices::PopulateCostListWidget(costs, 2, {}, true)), "40 and more;");
    // This list shows what is owned instead of the price, while the shortage is still judged by
    // the doubled price.
    EXPECT_EQ(summary(Prices::PopulateOwnedCostListWidget(costs, 2)), "45;1,999 short;");
    // The product is too large for 64 bits. If it wrapped around, 20 times INT64_MAX would become
    // -20 and the player would seem to own enough.
    EXPECT_EQ(summary(Prices::PopulateOwnedCostListWidget(costs, INT64_MAX)), "45 short;1,999 short;");
}

} // namespace
} // namespace Pellory
