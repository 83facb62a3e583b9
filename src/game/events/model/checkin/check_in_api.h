#pragma once

#include "game/events/records/check_in_packet.h"
#include "net/base_api.h"

namespace Pellory {

/// The server calls about daily rewards. The calls that collect a reward or advance the day aren't repeated if the
/// connection fails.
class CheckInAPI : public BaseAPI {
public:
    using CollectedCallback = RemoteSuccessCallback<Ref<CheckInRewardCollectingPacket>>;

    static void GetUserCheckInRewardStatus(bool includeRewards, RemoteSuccessCallback<> success,
                                           RemoteFailureCallback<> failure, bool retry);
    static void CollectUserCheckInReward(bool includeRewards, CollectedCallback success,
                                         RemoteFailureCallback<> failure);
    static void AdvanceUserCheckInReward(bool includeRewards, CollectedCallback success,
                                         RemoteFailureCallback<> failure);
};

} // namespace Pellory
