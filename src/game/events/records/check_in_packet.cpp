/*
 * Maps the answer to a daily reward call to its data fields, adding the nested check-in result to
 * what `RewardCollectingPacket` already describes.
 */
#include "game/events/records/check_in_packet.h"

#include "runtime/fields.h"

namespace Pellory {

void CheckInResult::Describe(Fields<CheckInResult>& fields) {
    fields.Add("check_in_day", &CheckInResult::checkInDay)
        .Add("reward_reveal_asset", &CheckInResult::rewardRevealAsset);
}

void CheckInRewardCollectingPacket::Describe(Fields<CheckInRewardCollectingPacket>& fields) {
    fields.Inherit<RewardCollectingPacket>().Add("check_in_result", &CheckInRewardCollectingPacket::checkInResult);
}

} // namespace Pellory
