#pragma once

#include "engine/assets/asset.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "platform/device/ad_service.h"
#include "runtime/value.h"

namespace Nuvo {

struct RewardedVideoConfig : Asset {
    std::string iosAdUnitId;
    /// Also used on the desktop.
    std::string androidAdUnitId;

    static void Describe(Fields<RewardedVideoConfig>& fields);
};

/// Keeps one rewarded ad loaded, and shows it. It stands in the first scene, before the application.
class RewardedVideoController : public SingletonBehaviour<RewardedVideoController>, public IRewardedAdListener {
public:
    using RevenueCallback = Callback<void(const ValueDictionary& adInfo)>;

    const std::string& AdUnitId() const;

    void Initialize(const std::string& userId, RevenueCallback adRevenueCallback);
    void LoadRewardedAd();
    bool IsRewardedVideoAvailable() const { return AdService::Current().IsReady(AdUnitId()); }
    /// Answers exactly once whether the video was watched to its end; at once when none is ready.
    void ShowRewardedVideo(Completion<void(bool watched)> onWatched, const std::string& placement);

    static void Describe(Fields<RewardedVideoController>& fields);

    Ref<RewardedVideoConfig> rewardedVideoConfig = New<RewardedVideoConfig>();
    std::string adSdkKey;
    /// Just before an ad is shown, and when it has closed or failed to show.
    Callback<> onRewardedAdShowAction;
    Callback<> onRewardedAdDismissAction;

protected:
    void OnCreate() override;
    void DropReferences() override { onRewardedVideoWatchedCallback = nullptr; }

private:
    void OnUpdate() override;

    void OnAdLoaded() override { retryAttempt = 0; }
    void OnAdLoadFailed(const std::string& message) override;
    void OnAdDisplayFailed() override { OnAdHidden(); }
    void OnAdHidden() override;
    void OnAdReceivedReward() override;
    void OnAdRevenuePaid(const AdRevenue& revenue) override;

    int retryAttempt = 0;
    Completion<void(bool)> onRewardedVideoWatchedCallback;
    RevenueCallback onRewardedAdRevenueReceivedCallback;
};

} // namespace Nuvo
