/*
 * Copies reward proxies, names their fields for data and orders them by date.
 */
#include "game/common/records/reward_proxy.h"

#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {

int RewardProxy::DateComparer::operator()(const Ref<RewardProxy>& x, const Ref<RewardProxy>& y) const {
    // Two null proxies compare as equal. With a positive `orderSign`, a null one comes before the
    // others.
    if (!x || !y)
        return orderSign * Compare(x != nullptr, y != nullptr);
    // The end date matters only when the start dates are equal.
    return orderSign * Compare(std::pair(x->startDate, x->endDate), std::pair(y->startDate, y->endDate));
}

Ref<ICloneableRewardInfo> RewardProxy::Clone() const {
    return New<RewardProxy>(*this);
}

void RewardProxy::Describe(Fields<RewardProxy>& fields) {
    fields.Add("proxy_id", &RewardProxy::proxyId)
        .Add("reward_type", &RewardProxy::rewardType)
        .Add("reward_id", &RewardProxy::rewardId)
        .Add("start_date", &RewardProxy::startDate)
        .Add("end_date", &RewardProxy::endDate);
}

} // namespace Pellory
