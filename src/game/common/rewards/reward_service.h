#pragma once

#include "game/common/rewards/reward_detail_factory.h"
#include "game/common/rewards/reward_reveal_factory.h"
#include "observation/observable_object.h"
#include "observation/observation_set.h"

namespace Pellory {

enum class SiteType : int32_t;
struct RewardProxy;

/// Where reward code meets the features that own what is rewarded. Their stores register the factories.
class RewardService {
public:
    /// From the start of a reveal until it, or one that overlaps it, is complete.
    static ObservableObject<bool> rewardRevealOngoing;

    /// False when the type has a factory already, which it keeps.
    static bool RegisterRewardTypeDetailFactory(RewardType rewardType, const Ref<IRewardDetailFactory>& factory);
    static bool HasDetailFactory(RewardType rewardType);
    /// These two throw `ArgumentOutOfRangeError` for a type without one.
    static IRewardDetailFactory& GetRewardTypeDetailFactory(RewardType rewardType);
    static IRewardDetailFactory& GetRewardDetailFactory(const ICloneableRewardInfo& reward);

    /// Replaces an earlier one.
    static void RegisterRewardRevealFactory(RewardRevealType revealType, const Ref<IRewardRevealFactory>& factory);
    /// False, with nothing shown or called, when the type has no factory.
    static bool RevealRewards(const std::vector<Ref<Reward>>& rewards, RewardRevealType revealType,
                              const Ref<BurstRewardRevealContext>& context = nullptr, Completion<> onComplete = {});

    /// The proxy in force at a timestamp of the server's, by default the present one; or null.
    static Ref<RewardProxy> GetCurrentlyActiveRewardProxy(int proxyId, std::optional<int64_t> timestamp = {});

    /// For a proxy, a copy that names the reward it stands for. Null when it stands for none, or is to be hidden.
    template <std::derived_from<ICloneableRewardInfo> T>
    static Ref<T> ResolveReward(const Ref<T>& reward, bool shouldRemoveHiddenRewards = true,
                                std::optional<int64_t> timestamp = {}) {
        return Resolve(reward, shouldRemoveHiddenRewards, timestamp).template As<T>();
    }

    /// The rewards that resolve, in their order.
    template <std::derived_from<ICloneableRewardInfo> T>
    static std::vector<Ref<T>> ResolveRewards(const std::vector<Ref<T>>& rewards, bool shouldRemoveHiddenRewards = true,
                                              std::optional<int64_t> timestamp = {}) {
        std::vector<Ref<T>> resolved;
        for (const Ref<T>& reward : rewards) {
            if (Ref<T> result = ResolveReward(reward, shouldRemoveHiddenRewards, timestamp))
                resolved.push_back(std::move(result));
        }
        return resolved;
    }

    /// One new reward for each type and id, with the amounts added up.
    static std::vector<Ref<Reward>> MergeRewards(const std::vector<Ref<Reward>>& rewards);

    static ValueDictionary GetProtectedCapContext(bool isMarch, SiteType siteType);

    /// How much the player has of it, as a source for an `ObservationSet`.
    static ObservationSource AmountOf(RewardType type, int id);

    /// Returns what ends the observation; it is unset when the amount cannot be observed.
    static Callback<> AddObservationOnAmountChangeSafe(const ICloneableRewardInfo& reward,
                                                       const AmountObserver& callback);

    /// Returns what ends all the observations; it is always set.
    template <std::derived_from<ICloneableRewardInfo> T>
    static Callback<> AddObservationOnAmountChangeSafe(const std::vector<Ref<T>>& rewards,
                                                       const AmountObserver& callback) {
        ObservationSet observations;
        for (const Ref<T>& reward : rewards)
            observations.Add(AddObservationOnAmountChangeSafe(*reward, callback));
        return [observations]() mutable { observations.Clear(); };
    }

private:
    static Ref<ICloneableRewardInfo> Resolve(Ref<ICloneableRewardInfo> reward, bool shouldRemoveHiddenRewards,
                                             std::optional<int64_t> timestamp);
};

} // namespace Pellory
