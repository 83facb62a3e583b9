#include "game/store/model/video/rewarded_video_service.h"

#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {

void RewardedVideoAPI::GetCurrentRewardedVideoWatches(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                                      bool retry) {
    Call("game/rewarded_video/get_current_rewarded_video_watches/", {}, success, failure, OverSocket(retry));
}

void RewardedVideoAPI::RequestTicketForTarget(RewardedVideoRewardType rewardType, int targetType, int targetKey,
                                              int64_t requestTime, RewardedVideoTicketCallback success,
                                              RemoteFailureCallback<> failure, bool retry) {
    // The target is what the video is for, such as the timer that it speeds up.
    Call("game/rewarded_video/request_ticket_for_target/",
         {{"reward_type", rewardType},
          {"target_type", targetType},
          {"target_key", targetKey},
          {"timestamp", requestTime}},
         success, failure, OverSocket(retry));
}

bool RewardedVideoService::SkipAdsAllowed() {
    return AttributeService::Query(PelloryAttributeGroups::REWARDED_VIDEO_SKIPADS) > 0;
}

bool RewardedVideoService::HasReachedWatchLimitForType(RewardedVideoRewardType rewardType) {
    const int limit = ConfigStore::Config().rewardedVideoWatchLimitsByType.Get(rewardType, NO_WATCH_LIMIT);
    const auto watches = RewardedVideoStore::Instance().rewardedVideoWatches.Get(rewardType);
    return limit != NO_WATCH_LIMIT && std::ranges::count_if(watches, &RewardedVideoWatch::redeemed) >= limit;
}

double RewardedVideoService::GetSpeedupTimeInSeconds() {
    return AttributeService::Query(PelloryAttributeGroups::REWARDED_VIDEO_SPEEDUP_TIME);
}

void RewardedVideoService::RequestTicketForTarget(RewardedVideoRewardType rewardType, int targetType, int targetKey,
                                                  RewardedVideoTicketCallback success,
                                                  RemoteFailureCallback<> failure) {
    // Refreshes the list of tickets first, so that a ticket from an earlier attempt can be used. The server also calls
    // a ticket a "watch". The target is what the video is for, such as a timer.
    const auto onTicketsRefreshed = [=](const Value&) {
        if (const Ref<RewardedVideoWatch> ticket = GetUnredeemedTicket(rewardType, targetType, targetKey))
            return success(ticket);
        const auto now = SaturatingCast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp());
        RewardedVideoAPI::RequestTicketForTarget(rewardType, targetType, targetKey, now, success, failure,
                                                 /*retry=*/true);
    };
    RewardedVideoAPI::GetCurrentRewardedVideoWatches(onTicketsRefreshed, failure, /*retry=*/true);
}

Ref<RewardedVideoWatch> RewardedVideoService::GetUnredeemedTicket(RewardedVideoRewardType rewardType, int targetType,
                                                                  int targetKey) {
    // The server also calls a ticket a "watch". The target is what the video is for, such as a timer.
    for (const Ref<RewardedVideoWatch>& ticket : RewardedVideoStore::Instance().rewardedVideoWatches.Get(rewardType)) {
        if (ticket->targetType == targetType && ticket->targetKey == targetKey && !ticket->redeemed)
            return ticket;
    }
    return nullptr;
}

} // namespace Pellory
