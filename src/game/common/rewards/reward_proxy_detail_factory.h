#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// Answers for whatever reward a proxy stands for at present, and with nothing while it stands for none.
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
    float GetProtectedCap(int proxyId, const ValueDictionary& context,
                          const AttributeSourceFilter& sourceFilterFn) const override;
    bool IsLootable(int proxyId) const override;
    bool IsGiftable(int proxyId) const override;
    Callback<> AddObservationOnAmountChange(int proxyId, const AmountObserver& callback) const override;
    std::optional<ValueDictionary> GetDeepLinkWidgetData(int proxyId) const override;
};

} // namespace Pellory
