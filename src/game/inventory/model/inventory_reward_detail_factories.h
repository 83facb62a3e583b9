#pragma once

#include "game/common/rewards/reward_detail_factory.h"
#include "runtime/time_span.h"

namespace Pellory {

/// Describes energy as a reward. The reward id is the type of the energy.
class EnergyRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr RewardType ENERGY_REWARD_TYPE = RewardType::ENERGY;
    static constexpr int ENERGY_SORT_GROUP = 1;

    bool ShouldDisplayReward(int rewardId) const override;
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    RewardSortKey GetSortKey(int) const override { return {ENERGY_SORT_GROUP, INT32_MAX}; }
    int64_t GetOwnedAmount(int rewardId, int offsetAmount) const override;
    int64_t GetOwnedCap(int rewardId, int) const override;
    /// Observes the amount of energy. The callback runs every second, because energy refills without a message from the
    /// server.
    Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const override;

    /// Returns the time until the player next gains energy of this type. Returns zero if the player doesn't have such
    /// energy, or won't gain any.
    TimeSpan GetTimeToRefresh(int rewardId) const;
};

class ItemRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr RewardType ITEM_REWARD_TYPE = RewardType::ITEM;
    static constexpr int ITEM_SORT_GROUP = 2;

    bool ShouldDisplayReward(int rewardId) const override;
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    Dictionary<std::string, std::string> GetDisplayProperties(int rewardId) const override;
    RewardSortKey GetSortKey(int rewardId) const override;
    std::optional<int> GetRarity(int rewardId, const ICloneableRewardInfo*) const override;
    std::optional<float> GetValue(int rewardId) const override;
    int64_t GetOwnedAmount(int rewardId, int offsetAmount) const override;
    int64_t GetOwnedCap(int rewardId, int) const override;
    float GetProtectedCap(int rewardId, const DictionaryRef& context,
                          const AttributeSourceFilter& sourceFilterFn) const override;
    bool IsLootable(int rewardId) const override;
    bool IsGiftable(int rewardId) const override;
    Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const override;
};

/// Describes resources as rewards. The reward id is the type of the resource. Unlootable resources have a reward type
/// of their own, but this factory treats them like normal resources.
class ResourceRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr RewardType RESOURCE_REWARD_TYPE = RewardType::RESOURCE;
    static constexpr RewardType UNLOOTABLE_RESOURCE_REWARD_TYPE = RewardType::UNLOOTABLE_RESOURCES;
    static constexpr int RESOURCE_SORT_GROUP = 0;

    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    RewardSortKey GetSortKey(int) const override { return {RESOURCE_SORT_GROUP, INT32_MAX}; }
    int64_t GetOwnedAmount(int rewardId, int offsetAmount) const override;
    int64_t GetOwnedCap(int, int) const override { return -1; }
    float GetProtectedCap(int rewardId, const DictionaryRef& context,
                          const AttributeSourceFilter& sourceFilterFn) const override;
    bool IsLootable(int rewardId) const override;
    Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const override;

    /// Like `GetProtectedCap`, but also counts the attribute sources in `injected`, which the player doesn't have.
    static float GetProtectedCapWith(const AttributeSources& injected, int rewardId, const DictionaryRef& context,
                                     const AttributeSourceFilter& sourceFilterFn);
};

/// Describes points as a reward. There is only one kind of points, so the reward id is ignored.
class PremiumRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr RewardType PREMIUM_REWARD_TYPE = RewardType::PREMIUM;
    static constexpr int PREMIUM_REWARD_ID = 1;
    static constexpr int PREMIUM_SORT_GROUP = -1;

    std::optional<Reward::Detail> GetDetail(int) const override;
    RewardSortKey GetSortKey(int) const override { return {PREMIUM_SORT_GROUP, INT32_MAX}; }
    std::optional<int> GetRarity(int, const ICloneableRewardInfo*) const override { return 5; }
    int64_t GetOwnedAmount(int, int offsetAmount) const override;
    int64_t GetOwnedCap(int, int) const override { return -1; }
    Callback<> AddObservationOnAmountChange(int, const AmountObserver& callback) const override;
};

} // namespace Pellory
