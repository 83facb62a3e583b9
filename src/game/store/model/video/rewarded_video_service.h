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
                                       int64_t timestamp, RewardedVideoTicketCallback success,
                                       RemoteFailureCallback<> failure, bool retry);
};

/// What videos may earn, and the tickets that prove to the server that one was watched.
class RewardedVideoService {
public:
    static constexpr int NO_WATCH_LIMIT = -1;

    /// The player is given what a video earns without watching it.
    static bool SkipAdsAllowed();
    /// Only redeemed tickets count.
    static bool HasReachedWatchLimitForType(RewardedVideoRewardType rewardType);
    /// What one video takes off a timer.
    static double GetSpeedupTimeInSeconds();
    static TimeSpan GetSpeedupTimeSpan() { return TimeSpan::FromSeconds(GetSpeedupTimeInSeconds()); }

    /// Asks for a new ticket only when the server has no unredeemed one for the target.
    static void RequestTicketForTarget(RewardedVideoRewardType rewardType, int targetType, int targetKey,
                                       RewardedVideoTicketCallback success, RemoteFailureCallback<> failure);
    static Ref<RewardedVideoWatch> GetUnredeemedTicket(RewardedVideoRewardType rewardType, int targetType,
                                                       int targetKey);
};

} // namespace Pellory
