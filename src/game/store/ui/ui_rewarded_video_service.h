#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "game/store/model/video/rewarded_video_service.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {
class ViewController;
}

namespace Pellory {

class AbstractTimerTracker;

/// What a screen says when a video earns nothing.
struct RewardedVideoDisplaySetting : Asset {
    LocalizedString noRewardedVideoErrorText = "No video available. Try again later.";
    LocalizedString didNotFinishRewardedVideoErrorText =
        "You must watch the full video to receive this item. Please try again.";
    LocalizedString watchLimitReachedErrorText = "You have reached the maximum videos watched for this reward.";

    static void Describe(Fields<RewardedVideoDisplaySetting>& fields);
};

/// Shows a video for a benefit. The player is told why before any `failure` runs. Null settings are the default ones.
class UIRewardedVideoService {
public:
    static constexpr const char* REQUEST_REWARDED_AD_EVENT = "request_rewarded_ad";
    static constexpr const char* COMPLETE_REWARDED_AD_EVENT = "complete_rewarded_ad";
    static constexpr const char* SKIP_REWARDED_AD_EVENT = "skip_rewarded_ad";

    /// For a benefit that needs no ticket.
    static void ShowRewardedVideo(const ViewController& presentingViewController, const std::string& rewardName,
                                  const Ref<RewardedVideoDisplaySetting>& settings, Completion<> success,
                                  Completion<> failure = {}, const ValueDictionary& additionalEventData = {});
    static void ShowRewardedVideoWithWatchLimit(const ViewController& presentingViewController,
                                                RewardedVideoRewardType rewardType, int targetType, int targetKey,
                                                const std::string& rewardName,
                                                const Ref<RewardedVideoDisplaySetting>& settings,
                                                RewardedVideoTicketCallback success, Completion<> failure = {},
                                                const ValueDictionary& additionalEventData = {});
    /// Only a research and a construction have a call for it, whatever the tracker says.
    static bool CanSpeedupWithRewardedVideo(const AbstractTimerTracker& timerTracker);
    /// Does nothing for other timers.
    static void SpeedupWithRewardedVideo(const AbstractTimerTracker& timerTracker,
                                         const Ref<RewardedVideoDisplaySetting>& settings,
                                         const ViewController& requestingViewController,
                                         const Handle<SceneNode>& collectionTransform);

    static void ReceivedRewardedVideoRevenue(const ValueDictionary& adInfo);
};

} // namespace Pellory
