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

/// The messages that explain why the player gets nothing for a video.
struct RewardedVideoDisplaySetting : Asset {
    LocalizedString noRewardedVideoErrorText = "No video available. Try again later.";
    LocalizedString didNotFinishRewardedVideoErrorText =
        "You must watch the full video to receive this item. Please try again.";
    LocalizedString watchLimitReachedErrorText = "You have reached the maximum videos watched for this reward.";

    static void Describe(Fields<RewardedVideoDisplaySetting>& fields);
};

/// Shows videos for which the player gets a reward. Players who may skip videos get the reward without a video. Before
/// `failure` runs, a message tells the player why they get no reward. `settings` may be null.
class UIRewardedVideoService {
public:
    static constexpr const char* REQUEST_REWARDED_AD_EVENT = "request_rewarded_ad";
    static constexpr const char* COMPLETE_REWARDED_AD_EVENT = "complete_rewarded_ad";
    static constexpr const char* SKIP_REWARDED_AD_EVENT = "skip_rewarded_ad";

    /// Shows a video, no matter how many the player has already watched.
    static void ShowRewardedVideo(const ViewController& presentingViewController, const std::string& rewardName,
                                  const Ref<RewardedVideoDisplaySetting>& settings, Completion<> success,
                                  Completion<> failure = {}, const DictionaryRef& additionalEventData = {});
    /// Like `ShowRewardedVideo`, but shows an error instead of the video if the player has reached the limit of videos
    /// for `rewardType`. `success` receives a ticket, with which the player can get the reward.
    static void ShowRewardedVideoWithWatchLimit(const ViewController& presentingViewController,
                                                RewardedVideoRewardType rewardType, int targetType, int targetKey,
                                                const std::string& rewardName,
                                                const Ref<RewardedVideoDisplaySetting>& settings,
                                                RewardedVideoTicketCallback success, Completion<> failure = {},
                                                const DictionaryRef& additionalEventData = {});
    /// Whether a video can speed up this timer. Only timers of research and construction can be sped up by videos.
    static bool CanSpeedupWithRewardedVideo(const AbstractTimerTracker& timerTracker);
    /// Speeds up the timer if it still runs after the player has watched a video. Players who can skip videos see none.
    /// Does nothing if the timer isn't that of a research or a construction. The rewards of a completed research burst
    /// from `rewardBurstOrigin`.
    static void SpeedupWithRewardedVideo(const AbstractTimerTracker& timerTracker,
                                         const Ref<RewardedVideoDisplaySetting>& settings,
                                         const ViewController& requestingViewController,
                                         const Handle<SceneNode>& rewardBurstOrigin);

    static void ReceivedRewardedVideoRevenue(const DictionaryRef& adInfo);
};

} // namespace Pellory
