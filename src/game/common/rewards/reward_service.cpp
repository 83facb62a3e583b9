#include "game/common/rewards/reward_service.h"

#include "foundation/collections/versioned_lazy.h"
#include "foundation/logging/logging.h"
#include "game/common/records/reward_proxy.h"
#include "game/common/rewards/reward_proxy_detail_factory.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/format.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {

namespace {

Dictionary<RewardType, Ref<IRewardDetailFactory>>& DetailFactories() {
    static Dictionary<RewardType, Ref<IRewardDetailFactory>> factories{
        {RewardProxyDetailFactory::PROXY_REWARD_TYPE, New<RewardProxyDetailFactory>()}};
    return factories;
}

Dictionary<RewardRevealType, Ref<IRewardRevealFactory>> revealFactories;

/// A reward proxy stands for different rewards at different times. This caches the last result of
/// `GetCurrentlyActiveRewardProxy` for each proxy id.
Dictionary<int, Ref<RewardProxy>> cachedActiveProxies;

using ProxyMap = Dictionary<int, std::vector<Ref<RewardProxy>>>;

ProxyMap LoadProxiesOrderedByTime() {
    // The tables may have changed, so the cached results may be wrong.
    cachedActiveProxies.Clear();
    ProxyMap proxies = TechTreeStore::Tables().rewardProxies.Entries();
    // Each record says for which reward a proxy stands during a certain period.
    for (auto& [proxyId, periods] : proxies) {
        std::erase(periods, nullptr);
        Sort(periods, RewardProxy::DateComparer(/*descending=*/true));
    }
    return proxies;
}

/// Maps each reward proxy to its records. A record says for which reward the proxy stands during a certain period. The
/// latest period comes first.
VersionedLazy<ProxyMap> rewardProxyMapOrderedByTime([] { return TechTreeStore::Instance().Version(); },
                                                    LoadProxiesOrderedByTime);

const ResetOnRestart resetService([] {
    rewardProxyMapOrderedByTime.Clear();
    cachedActiveProxies.Clear();
    // Resets the flag, because a reveal that the restart interrupts never completes. The observers aren't notified,
    // since they may need stores that no longer exist.
    RewardService::rewardRevealOngoing.BeginTransaction();
    RewardService::rewardRevealOngoing.SetVal(false);
    RewardService::rewardRevealOngoing.CommitTransaction(/*fake=*/true);
});

Ref<RewardProxy> FindProxyForTime(const std::vector<Ref<RewardProxy>>& periodsNewestFirst, int64_t now) {
    // A reward proxy is a placeholder for a real reward, which changes with time. Each record names the real reward for
    // one period. Only the period that has begun last is considered.
    const auto lastBegun =
        std::ranges::find_if(periodsNewestFirst, [now](const auto& period) { return period->startDate <= now; });
    return lastBegun != periodsNewestFirst.end() && now < (*lastBegun)->endDate ? *lastBegun : nullptr;
}

} // namespace

ObservableObject<bool> RewardService::rewardRevealOngoing;

bool RewardService::RegisterRewardTypeDetailFactory(RewardType rewardType, const Ref<IRewardDetailFactory>& factory) {
    return DetailFactories().TryAdd(rewardType, factory);
}

bool RewardService::HasDetailFactory(RewardType rewardType) {
    return DetailFactories().Contains(rewardType);
}

IRewardDetailFactory& RewardService::GetRewardTypeDetailFactory(RewardType rewardType) {
    const Ref<IRewardDetailFactory>* factory = DetailFactories().Find(rewardType);
    if (!factory)
        throw ArgumentOutOfRangeError(Format("Unsupported reward type!{0}", rewardType));
    return **factory;
}

IRewardDetailFactory& RewardService::GetRewardDetailFactory(const ICloneableRewardInfo& reward) {
    return GetRewardTypeDetailFactory(reward.GetRewardType());
}

void RewardService::RegisterRewardRevealFactory(RewardRevealType revealType, const Ref<IRewardRevealFactory>& factory) {
    revealFactories.Set(revealType, factory);
}

bool RewardService::RevealRewards(const std::vector<Ref<Reward>>& rewards, RewardRevealType revealType,
                                  const Ref<BurstRewardRevealContext>& context, Completion<> onComplete) {
    const Ref<IRewardRevealFactory> factory = revealFactories.Get(revealType);
    if (!factory)
        return false;
    try {
        rewardRevealOngoing.SetVal(true);
        factory->RevealRewards(rewards, context, [onComplete] {
            // Only logs an exception from `onComplete`, so that the flag is still reset.
            RunAndLogErrors(/*context=*/nullptr, onComplete);
            rewardRevealOngoing.SetVal(false);
        });
    } catch (...) {
        rewardRevealOngoing.SetVal(false);
        throw;
    }
    return true;
}

Ref<RewardProxy> RewardService::GetCurrentlyActiveRewardProxy(int proxyId, std::optional<int64_t> timestamp) {
    const int64_t time =
        timestamp ? *timestamp : SaturatingCast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp());
    // Each record names the reward for which the proxy stands during one period.
    const std::vector<Ref<RewardProxy>>* periods = rewardProxyMapOrderedByTime.GetValue().Find(proxyId);
    if (!periods)
        return nullptr;
    Ref<RewardProxy>& cachedProxy = cachedActiveProxies[proxyId];
    const bool isCacheValid = cachedProxy && time >= cachedProxy->startDate && time < cachedProxy->endDate;
    if (!isCacheValid)
        cachedProxy = FindProxyForTime(*periods, time);
    return cachedProxy;
}

std::vector<Ref<Reward>> RewardService::MergeRewards(const std::vector<Ref<Reward>>& rewards) {
    Dictionary<std::pair<RewardType, int>, Ref<Reward>> merged;
    for (const Ref<Reward>& reward : rewards) {
        Ref<Reward>& mergedReward = merged[{reward->rewardType, reward->rewardId}];
        if (!mergedReward) {
            mergedReward = New<Reward>(*reward);
            continue;
        }
        // A `Reward` can't be changed through a `Ref`, so each sum is a new one. `New` returns a `Draft`, through which
        // it can still be changed.
        const auto sum = New<Reward>(*mergedReward);
        sum->amount = WrappingAdd(sum->amount, reward->amount);
        mergedReward = sum;
    }
    return merged.Values();
}

DictionaryRef RewardService::GetProtectedCapContext(bool isMarch, SiteType siteType) {
    return {{"is_march", isMarch}, {"site_type", siteType}};
}

ObservationSource RewardService::AmountOf(RewardType type, int id) {
    return [type, id](const ObserverCallback<>& callback) {
        return AddObservationOnAmountChangeSafe(Reward(type, id, 0), IgnoringArguments<int64_t, int64_t>(callback));
    };
}

Callback<> RewardService::AddObservationOnAmountChangeSafe(const ICloneableRewardInfo& reward,
                                                           const AmountObserver& callback) {
    // The returned callback ends the observation. Some factories can't observe amounts.
    try {
        return GetRewardDetailFactory(reward).AddObservationOnAmountChange(reward.RewardId(), callback);
    } catch (const NotImplementedError&) {
        return nullptr;
    }
}

Ref<ICloneableRewardInfo> RewardService::Resolve(Ref<ICloneableRewardInfo> reward, bool shouldRemoveHiddenRewards,
                                                 std::optional<int64_t> timestamp) {
    // A reward proxy stands for different rewards at different times.
    if (reward->GetRewardType() == RewardType::REWARD_PROXY) {
        const Ref<RewardProxy> proxy = GetCurrentlyActiveRewardProxy(reward->RewardId(), timestamp);
        if (!proxy)
            return nullptr;
        reward = reward->Clone();
        reward->SetRewardId(proxy->rewardId);
        reward->SetRewardType(proxy->rewardType);
    }
    if (!shouldRemoveHiddenRewards)
        return reward;
    if (!HasDetailFactory(reward->GetRewardType())) {
        Logging::LogError("Unsupported reward type!{0}", reward->GetRewardType());
        return nullptr;
    }
    if (!GetRewardDetailFactory(*reward).ShouldDisplayReward(reward->RewardId()))
        return nullptr;
    return reward;
}

} // namespace Pellory
