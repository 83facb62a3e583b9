#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// Describes reward proxies. It passes each query to the factory of the reward for which the proxy currently stands. If
/// there is no such reward or no such factory, the results are empty.
class RewardProxyDetailFactory : public Object, public IRewardDetailFactory {
public:
    static constexpr RewardType PROXY_REWARD_TYPE = RewardType::REWARD_PROXY;

    bool ShouldDisplayReward(int proxyId) const override;
    std::optional<Reward::Detail> GetDetail(int proxyId) const override;
    Dictionary<std::string, std::string> GetDisplayProperties(int proxyId) const override;
    RewardSortKey GetSortKey(int proxyId) const override;
    std::optional<int> GetRarity(int proxyId, const ICloneableRewardInfo* reward) const override;
    std::optional<float> GetValue(int proxyId) const override;
    int64_t GetOwnedAmount(int proxyId, int offsetAmount) const override;
    int64_t GetOwnedCap(int proxyId, int offsetAmount) const override;
    float GetProtectedCap(int proxyId, const DictionaryRef& context,
                          const AttributeSourceFilter& sourceFilterFn) const override;
    bool IsLootable(int proxyId) const override;
    bool IsGiftable(int proxyId) const override;
    Callback<> AddObservationOnAmountChange(int proxyId, const AmountObserver& callback) const override;
    std::optional<DictionaryRef> GetDeepLinkWidgetData(int proxyId) const override;
};

} // namespace Pellory
