#pragma once

#include "game/common/records/reward_collecting_packet.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

struct CheckInResult : Object {
    int checkInDay = 0;
    std::string rewardRevealAsset;

    static void Describe(Fields<CheckInResult>& fields);
};

/// The server's answer to the calls that collect a daily reward or advance the day.
struct CheckInRewardCollectingPacket : RewardCollectingPacket {
    Ref<CheckInResult> checkInResult;

    static void Describe(Fields<CheckInRewardCollectingPacket>& fields);
};

} // namespace Pellory
