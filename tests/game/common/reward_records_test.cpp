/*
 * Checks the equality, hash and cloning of reward records, the text and amount drawn from a
 * described range, and the order of reward proxies by date, on records built by hand or read from
 * JSON.
 */
#include "game/common/records/cost.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_description.h"
#include "game/common/records/reward_proxy.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

TEST(Reward, IsEqualByTypeIdAmountAndInstance) {
    const Ref<Reward> reward = New<Reward>(RewardType::ITEM, 3, 10);
    const auto instance = New<Reward>(*reward);
    instance->properties = DictionaryRef{{"rarity", 2}};
    EXPECT_TRUE(reward->Equals(*instance));
    instance->instanceId = 7;
    EXPECT_FALSE(reward->Equals(*instance));
    // The hash leaves the instance id out. Rewards that differ only in that id are unequal but
    // share a hash, which a hash table allows.
    EXPECT_EQ(reward->GetHashCode(), instance->GetHashCode());
    EXPECT_FALSE(reward->Equals(Cost(RewardType::ITEM, 3, 10)));

    const Ref<Reward> copy = instance->Clone().Cast<Reward>();
    EXPECT_TRUE(copy->properties->IsSameAs(*instance->properties));
    EXPECT_EQ(copy->ToString(), "(ITEM, 3, 10)");
}

TEST(RewardDescription, ShowsARangeOrOneAmount) {
    // At the low end 1999 rounds up to 2k, while at the high end 2999 is cut to 2.99k. The reward
    // takes the upper bound, and a missing bound takes the value of the other.
    const std::tuple<const char*, const char*, int64_t> cases[] = {
        {R"({"min_count": 10, "max_count": 10})", "10", 10},
        {R"({"min_count": 1999, "max_count": 2999})", "2k-2.99k", 2999},
        {R"({"min_count": 7})", "7", 7},
        {R"({"max_count": 9})", "9", 9},
        {"{}", "", 0},
    };
    for (const auto& [json, text, amount] : cases) {
        const auto description = FromJson<Ref<RewardDescription>>(json);
        EXPECT_EQ(RewardDescriptionExtension::CountText(*description), text);
        EXPECT_EQ(description->ToReward()->amount, amount);
    }
}

TEST(RewardProxy, SortsByStartThenEnd) {
    const auto proxies = FromJson<std::vector<Ref<RewardProxy>>>(
        R"([null, {"start_date": 1, "end_date": 9}, {"start_date": 2, "end_date": 3}, {"start_date": 2, "end_date": 4}])");
    // The JSON lists the proxies in ascending order with null first, so the result must be its
    // exact reverse, with null last.
    std::vector<Ref<RewardProxy>> sorted = proxies;
    Sort(sorted, RewardProxy::DateComparer(true));
    EXPECT_THAT(sorted, testing::ElementsAreArray(proxies.rbegin(), proxies.rend()));
}

} // namespace
} // namespace Pellory
