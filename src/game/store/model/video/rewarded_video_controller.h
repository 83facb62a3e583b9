#pragma once

#include "engine/assets/asset.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "platform/device/ad_service.h"
#include "runtime/value.h"

namespace Nuvo {

struct RewardedVideoConfig : Asset {
    std::string iosAdUnitId;
    /// Used on all platforms except iOS.
    std::string androidAdUnitId;

    static void Describe(Fields<RewardedVideoConfig>& fields);
};

/// Loads rewarded videos in advance, and shows them. This component is part of the first scene.
class RewardedVideoController : public SingletonBehaviour<RewardedVideoController>, public IRewardedAdListener {
public:
    using RevenueCallback = Callback<void(const DictionaryRef& adInfo)>;

    const std::string& AdUnitId() const;

    void Initialize(const std::string& userId, RevenueCallback adRevenueCallback);
    void LoadRewardedAd();
    bool IsRewardedVideoAvailable() const { return AdService::Current().IsReady(AdUnitId()); }
    /// Shows a video. `onWatched` receives whether the player has watched it to its end. If no video is ready,
    /// `onWatched` immediately receives false.
    void ShowRewardedVideo(Completion<void(bool watched)> onWatched, const std::string& placement);

    static void Describe(Fields<RewardedVideoController>& fields);

    Ref<RewardedVideoConfig> rewardedVideoConfig = New<RewardedVideoConfig>();
    std::string adSdkKey;
    /// This callback runs just before a video is shown. The next one runs after that, when the video has closed or
    /// could not be shown.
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
