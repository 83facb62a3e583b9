#pragma once

#include "game/store/model/video/rewarded_video_store.h"
#include "net/base_api.h"
#include "runtime/time_span.h"

namespace Pellory {

using RewardedVideoTicketCallback = RemoteSuccessCallback<Ref<RewardedVideoWatch>>;

class RewardedVideoAPI : public BaseAPI {
public:
    static void GetCurrentRewardedVideoWatches(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                               bool retry);
    static void RequestTicketForTarget(RewardedVideoRewardType rewardType, int targetType, int targetKey,
                                       int64_t requestTime, RewardedVideoTicketCallback success,
                                       RemoteFailureCallback<> failure, bool retry);
};

/// The rules for rewarded videos, and the server's tickets for them. With a ticket, the player can get the reward of
/// one video.
class RewardedVideoService {
public:
    static constexpr int NO_WATCH_LIMIT = -1;

    /// Whether the player gets the rewards of videos without watching them.
    static bool SkipAdsAllowed();
    /// Whether the player has reached the limit of videos for this reward type. A video only counts after the player
    /// has received its reward.
    static bool HasReachedWatchLimitForType(RewardedVideoRewardType rewardType);
    /// Returns the number of seconds by which one video shortens a timer.
    static double GetSpeedupTimeInSeconds();
    static TimeSpan GetSpeedupTimeSpan() { return TimeSpan::FromSeconds(GetSpeedupTimeInSeconds()); }

    /// Passes a ticket to `success`. With it, the player can get the reward of one video for this target, such as a
    /// timer. Requests a new ticket only if the server has no unredeemed one for the target.
    static void RequestTicketForTarget(RewardedVideoRewardType rewardType, int targetType, int targetKey,
                                       RewardedVideoTicketCallback success, RemoteFailureCallback<> failure);
    static Ref<RewardedVideoWatch> GetUnredeemedTicket(RewardedVideoRewardType rewardType, int targetType,
                                                       int targetKey);
};

} // namespace Pellory
