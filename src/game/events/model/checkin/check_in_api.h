#pragma once

#include "game/events/records/check_in_packet.h"
#include "net/base_api.h"

namespace Pellory {

/// Collecting and advancing are never retried.
class CheckInAPI : public BaseAPI {
public:
    using Collected = RemoteSuccessCallback<Ref<CheckInRewardCollectingPacket>>;

    static void GetUserCheckInRewardStatus(bool includeRewards, RemoteSuccessCallback<> success,
                                           RemoteFailureCallback<> failure, bool retry);
    static void CollectUserCheckInReward(bool includeRewards, Collected success, RemoteFailureCallback<> failure);
    static void AdvanceUserCheckInReward(bool includeRewards, Collected success, RemoteFailureCallback<> failure);
};

} // namespace Pellory
