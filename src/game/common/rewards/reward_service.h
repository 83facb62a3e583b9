#pragma once

#include "game/common/rewards/reward_detail_factory.h"
#include "game/common/rewards/reward_reveal_factory.h"
#include "observation/observable_object.h"
#include "observation/observation_set.h"

namespace Pellory {

enum class SiteType : int32_t;
struct RewardProxy;

/// Finds the details of rewards, such as their names, and shows received rewards to the player. Each reward type has a
/// factory for these details, which the store of its feature registers.
class RewardService {
public:
    /// True while rewards are being revealed. If two reveals overlap, this becomes false as soon as one of them is
    /// complete.
    static ObservableObject<bool> rewardRevealOngoing;

    /// Registers the factory for a reward type. Returns false if the type already has a factory, which then stays
    /// registered.
    static bool RegisterRewardTypeDetailFactory(RewardType rewardType, const Ref<IRewardDetailFactory>& factory);
    static bool HasDetailFactory(RewardType rewardType);
    /// This and the next function throw `ArgumentOutOfRangeError` if the type has no factory.
    static IRewardDetailFactory& GetRewardTypeDetailFactory(RewardType rewardType);
    static IRewardDetailFactory& GetRewardDetailFactory(const ICloneableRewardInfo& reward);

    /// Registers the factory for a reveal type. It replaces an earlier factory.
    static void RegisterRewardRevealFactory(RewardRevealType revealType, const Ref<IRewardRevealFactory>& factory);
    /// Shows the rewards to the player, and then calls `onComplete`. If the reveal type has no factory, returns false
    /// and does neither.
    static bool RevealRewards(const std::vector<Ref<Reward>>& rewards, RewardRevealType revealType,
                              const Ref<BurstRewardRevealContext>& context = nullptr, Completion<> onComplete = {});

    /// A reward proxy stands for different rewards at different times. Returns the record that names the reward at
    /// `timestamp`, or null if there is none. `timestamp` defaults to the server's current time.
    static Ref<RewardProxy> GetCurrentlyActiveRewardProxy(int proxyId, std::optional<int64_t> timestamp = {});

    /// If `reward` is a reward proxy, returns the reward for which it stands at `timestamp`, or null if there is none.
    /// Returns all other rewards as they are. With `shouldRemoveHiddenRewards`, also returns null if the reward is
    /// hidden from players or has an unknown type.
    template <std::derived_from<ICloneableRewardInfo> T>
    static Ref<T> ResolveReward(const Ref<T>& reward, bool shouldRemoveHiddenRewards = true,
                                std::optional<int64_t> timestamp = {}) {
        return Resolve(reward, shouldRemoveHiddenRewards, timestamp).template As<T>();
    }

    /// Calls `ResolveReward` for each reward, and leaves out the null results. The order stays the same.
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

    /// Adds up the amounts of rewards that have the same type and id. Returns one new reward for each type and id.
    static std::vector<Ref<Reward>> MergeRewards(const std::vector<Ref<Reward>>& rewards);

    static DictionaryRef GetProtectedCapContext(bool isMarch, SiteType siteType);

    /// Returns a source for an `ObservationSet`. It notifies observers whenever the player's amount of this reward
    /// changes.
    static ObservationSource AmountOf(RewardType type, int id);

    /// Calls `callback` whenever the player's amount of this reward changes. Returns a callback that ends this
    /// observation. It is unset if the factory for this type of reward can't observe amounts.
    static Callback<> AddObservationOnAmountChangeSafe(const ICloneableRewardInfo& reward,
                                                       const AmountObserver& callback);

    /// Calls `callback` whenever the player's amount of one of the rewards changes. Returns a callback that ends all
    /// these observations.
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
