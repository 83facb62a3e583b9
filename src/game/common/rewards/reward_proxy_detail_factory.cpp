/*
 * Answers queries about a proxy id with the data of the reward that is active right now. Each
 * method hands a pointer to the interface method of the same name to `CallForActiveReward`, which
 * finds the active record, then the factory for its type, and calls the method there with the real
 * id. The proxy is looked up again for each query, so answers can change from one call to the next
 * when a period ends.
 */
#include "game/common/rewards/reward_proxy_detail_factory.h"

#include "game/common/records/reward_proxy.h"
#include "game/common/rewards/reward_service.h"

namespace Pellory {

namespace {

// `Parameters` comes from the method's signature and `Args` from the call, so that the two are
// deduced separately and may differ, for example in references. If proxy 5 stands for item 42,
// `GetValue(5)` becomes `GetValue(42)` on the factory for `ITEM`.
template <class Result, class... Parameters, class... Args>
Result CallForActiveReward(Result (IRewardDetailFactory::*operation)(int, Parameters...) const, int proxyId,
                           const Args&... arguments) {
    // Without a timestamp, the current server time decides which record is active.
    const Ref<RewardProxy> proxy = RewardService::GetCurrentlyActiveRewardProxy(proxyId);
    // Asks first, because `GetRewardDetailFactory` throws for a type without a factory.
    const bool isKnown = proxy && RewardService::HasDetailFactory(proxy->rewardType);
    // An empty `Result` is false, 0, null or an unset callback, depending on the method.
    return isKnown ? (RewardService::GetRewardDetailFactory(*proxy).*operation)(proxy->rewardId, arguments...)
                   : Result();
}

} // namespace

bool RewardProxyDetailFactory::ShouldDisplayReward(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::ShouldDisplayReward, proxyId);
}

std::optional<Reward::Detail> RewardProxyDetailFactory::GetDetail(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::GetDetail, proxyId);
}

Dictionary<std::string, std::string> RewardProxyDetailFactory::GetDisplayProperties(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::GetDisplayProperties, proxyId);
}

RewardSortKey RewardProxyDetailFactory::GetSortKey(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::GetSortKey, proxyId);
}

std::optional<int> RewardProxyDetailFactory::GetRarity(int proxyId, const ICloneableRewardInfo*) const {
    // The caller's reward carries the proxy's type and id, so the active record takes its place:
    // it has those of the real reward. The temporary `Ref` lives until the whole call has ended,
    // so the raw pointer stays valid during it.
    return CallForActiveReward(&IRewardDetailFactory::GetRarity, proxyId,
                               RewardService::GetCurrentlyActiveRewardProxy(proxyId).Get());
}

std::optional<float> RewardProxyDetailFactory::GetValue(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::GetValue, proxyId);
}

int64_t RewardProxyDetailFactory::GetOwnedAmount(int proxyId, int offsetAmount) const {
    return CallForActiveReward(&IRewardDetailFactory::GetOwnedAmount, proxyId, offsetAmount);
}

int64_t RewardProxyDetailFactory::GetOwnedCap(int proxyId, int offsetAmount) const {
    return CallForActiveReward(&IRewardDetailFactory::GetOwnedCap, proxyId, offsetAmount);
}

float RewardProxyDetailFactory::GetProtectedCap(int proxyId, const DictionaryRef& context,
                                                const AttributeSourceFilter& sourceFilterFn) const {
    return CallForActiveReward(&IRewardDetailFactory::GetProtectedCap, proxyId, context, sourceFilterFn);
}

bool RewardProxyDetailFactory::IsLootable(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::IsLootable, proxyId);
}

bool RewardProxyDetailFactory::IsGiftable(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::IsGiftable, proxyId);
}

Callback<> RewardProxyDetailFactory::AddObservationOnAmountChange(int proxyId, const AmountObserver& callback) const {
    // Observes the reward that is active at the time of this call. If there is none, nothing is
    // observed and the returned callback is unset.
    return CallForActiveReward(&IRewardDetailFactory::AddObservationOnAmountChange, proxyId, callback);
}

std::optional<DictionaryRef> RewardProxyDetailFactory::GetDeepLinkWidgetData(int proxyId) const {
    return CallForActiveReward(&IRewardDetailFactory::GetDeepLinkWidgetData, proxyId);
}

} // namespace Pellory
