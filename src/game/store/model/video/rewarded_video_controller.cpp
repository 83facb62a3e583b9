/*
 * Keeps a rewarded ad loaded ahead of time, shows it on request, and tells the caller whether the
 * reward was earned. `Initialize` registers this component as the ad service's listener and
 * requests the first ad. After that, a closed video, a failed display or a failed load leads to
 * the next request. Events are dispatched from `OnUpdate`, so no results are dispatched here while
 * there is no instance.
 */
#include "game/store/model/video/rewarded_video_controller.h"

#include "engine/data/type_registry.h"
#include "engine/frame/scheduler.h"
#include "foundation/logging/logging.h"
#include "platform/build_info.h"
#include "platform/runtime_platform.h"
#include "runtime/fields.h"

namespace Nuvo {
namespace {

// Limits the wait between load attempts to 1 << 6 = 64 seconds.
constexpr int maxRetryExponent = 6;

} // namespace

void RewardedVideoConfig::Describe(Fields<RewardedVideoConfig>& fields) {
    fields.Add("iosAdUnitId", &RewardedVideoConfig::iosAdUnitId)
        .Add("androidAdUnitId", &RewardedVideoConfig::androidAdUnitId);
}

void RewardedVideoController::Describe(Fields<RewardedVideoController>& fields) {
    fields.Add("rewardedVideoConfig", &RewardedVideoController::rewardedVideoConfig)
        .Add("adSdkKey", &RewardedVideoController::adSdkKey);
}

// `OnUpdate` dispatches events only once the instance is set. The component must outlive its first
// scene, because it holds the callbacks and the retry count.
void RewardedVideoController::OnCreate() {
    SetInstance(this);
    Node().SurviveSceneLoads();
}

void RewardedVideoController::OnUpdate() {
    // Don't dispatch events while the game restarts. The handlers need the stores, which are cleared before this
    // component is destroyed.
    if (HasInstance())
        AdService::Current().DispatchEvents();
}

const std::string& RewardedVideoController::AdUnitId() const {
    return CurrentPlatform() == RuntimePlatform::IOS ? rewardedVideoConfig->iosAdUnitId
                                                     : rewardedVideoConfig->androidAdUnitId;
}

void RewardedVideoController::Initialize(const std::string& userId, RevenueCallback adRevenueCallback) {
    Logging::Log("Initializing rewarded video for ad unit {0}", AdUnitId());
    // An empty id is only logged. The service still starts and an ad is still requested.
    if (userId.empty())
        Logging::LogError("Initializing the advertising service without a valid user id");
    AdService::Current().Initialize({adSdkKey, userId, IsDebugBuild()}, this);
    LoadRewardedAd();
    onRewardedAdRevenueReceivedCallback = std::move(adRevenueCallback);
}

void RewardedVideoController::LoadRewardedAd() {
    AdService::Current().Load(AdUnitId());
}

void RewardedVideoController::ShowRewardedVideo(Completion<void(bool)> onWatched, const std::string& placement) {
    // `onWatched` may be null. Calling a null `Completion` does nothing.
    if (!IsRewardedVideoAvailable())
        return onWatched(/*watched=*/false);
    // Runs only after the availability check, so a refused request triggers neither the show
    // action nor the dismiss action.
    onRewardedAdShowAction.InvokeIfSet();
    // Store a lambda, because `OnAdReceivedReward` logs an error if the stored callback is null.
    onRewardedVideoWatchedCallback = [onWatched](bool watched) { onWatched(watched); };
    AdService::Current().Show(AdUnitId(), placement);
}

void RewardedVideoController::OnAdLoadFailed(const std::string& message) {
    // Wait twice as long after each failure, up to about a minute.
    ++retryAttempt;
    // The counter is raised first, so the waits are 2, 4, 8, 16, 32 and then 64 seconds. The cap
    // also keeps the shift small however often loading fails. `OnAdLoaded` resets the counter, and
    // the next failure waits 2 seconds again.
    const int delaySeconds = 1 << std::min(maxRetryExponent, retryAttempt);
    Logging::LogWarning("Could not load ad: {0} - retrying in {1} seconds...", message, delaySeconds);
    Scheduler::After(delaySeconds, {this, &RewardedVideoController::LoadRewardedAd});
}

// Also handles videos that could not be displayed, so whoever reacted to the show action gets the
// matching dismiss action in both cases.
void RewardedVideoController::OnAdHidden() {
    onRewardedAdDismissAction.InvokeIfSet();
    LoadRewardedAd();
    // If the reward came first, `OnAdReceivedReward` has already used up the callback, and this
    // false has no effect. It reaches the caller when the video ends without a reward.
    onRewardedVideoWatchedCallback.RunOnce(/*watched=*/false);
}

void RewardedVideoController::OnAdReceivedReward() {
    if (!onRewardedVideoWatchedCallback)
        Logging::LogError("No callback set for onRewardedVideoWatchedCallback");
    onRewardedVideoWatchedCallback.RunOnce(/*watched=*/true);
}

// Unlike the watched callback, this one stays set and runs for each payment. The amount is passed
// on unconverted, with USD as the fixed currency.
void RewardedVideoController::OnAdRevenuePaid(const AdRevenue& revenue) {
    onRewardedAdRevenueReceivedCallback.InvokeIfSet({{"ad_platform", AdService::name},
                                                     {"ad_source", revenue.networkName},
                                                     {"ad_unit_name", revenue.adUnitId},
                                                     {"ad_format", revenue.adFormat},
                                                     {"value", revenue.revenue},
                                                     {"currency", "USD"}});
}

// Being a namespace-scope object, this registers both types without an explicit call from
// elsewhere.
const Registration rewardedVideoController([](TypeRegistry& types) {
    types.Add<RewardedVideoConfig>().Add<RewardedVideoController>();
});

} // namespace Nuvo
