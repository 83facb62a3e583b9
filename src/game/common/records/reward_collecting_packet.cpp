/*
 * Names the packet's fields for data, where a receipt id may be absent because its member is
 * optional, unlike the two collections.
 */
#include "game/common/records/reward_collecting_packet.h"

#include "game/common/records/reward.h"
#include "game/research/records/user_requirement.h"
#include "runtime/fields.h"

namespace Pellory {

void RewardCollectingPacket::Describe(Fields<RewardCollectingPacket>& fields) {
    fields.Add("collected_rewards", &RewardCollectingPacket::collectedRewards)
        .Add("user_requirements", &RewardCollectingPacket::userRequirements)
        .Add("mail_receipt_id", &RewardCollectingPacket::mailReceiptId);
}

} // namespace Pellory
