/*
 * Implements copying, data names and arithmetic for costs, including checks over whole lists of
 * them.
 */
#include "game/common/records/cost.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

Ref<ICloneableRewardInfo> Cost::Clone() const {
    return New<Cost>(*this);
}

void Cost::Describe(Fields<Cost>& fields) {
    fields.Add("cost_type", &Cost::costType).Add("cost_id", &Cost::costId).Add("amount", &Cost::amount);
}

// An empty list counts as free, because `all_of` is true when there is nothing to test.
bool CostExtension::IsFree(const std::vector<Ref<Cost>>& costs) {
    return std::ranges::all_of(costs, [](const Ref<Cost>& cost) { return IsFree(*cost); });
}

bool CostExtension::ContainsRewardedVideo(const std::vector<Ref<Cost>>& costs) {
    return std::ranges::any_of(costs,
                               [](const Ref<Cost>& cost) { return cost->costType == RewardType::REWARDED_VIDEO; });
}

Ref<Reward> CostExtension::ToReward(const Cost& cost) {
    return New<Reward>(cost.costType, cost.costId, cost.amount);
}

int64_t CostExtension::GetTotal(const Cost& cost, int64_t count) {
    int64_t total = 0;
    // The builtin reports whether the product overflowed. A count of 3 and an amount of 50 give
    // 150, while `INT64_MAX` times 2 gives `INT64_MAX`.
    return __builtin_mul_overflow(count, cost.Amount(), &total) ? INT64_MAX : total;
}

} // namespace Pellory
