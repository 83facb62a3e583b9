/*
 * Binds text keys to the members of the crew chest records, compares the chests of chat messages,
 * and derives the names of the loyalty gift pictures. Equality and hash code of
 * UserClanChestShallow belong together and must be changed together.
 */
#include "game/events/records/user_clan_chest.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"

namespace Pellory {

void UserClanChest::Describe(Fields<UserClanChest>& fields) {
    fields.Add("instance_id", &UserClanChest::instanceId)
        .Add("clan_chest_id", &UserClanChest::clanChestId)
        .Add("receive_date", &UserClanChest::receiveDate)
        .Add("thanks_username", &UserClanChest::thanksUsername)
        .Add("expired_date", &UserClanChest::expiredDate)
        .Add("collected", &UserClanChest::collected)
        .Add("rewards", &UserClanChest::rewards);
}

// The cast gives null for an object of another type, which then counts as unequal. Two chests
// without a sender match in that part, because empty optionals are equal.
bool UserClanChestShallow::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const UserClanChestShallow*>(&other);
    return that && clanChestId == that->clanChestId && receiveDate == that->receiveDate &&
           thanksUsername == that->thanksUsername;
}

int32_t UserClanChestShallow::GetHashCode() const {
    // Equal chests have the same thanksUsername, so they also get the same hash. Chests from one
    // sender share a hash even if their ids or dates differ, and Equals has to tell them apart. A
    // member that Equals ignores, such as message, must not be added here.
    return CombineHashes(thanksUsername);
}

void UserClanChestShallow::Describe(Fields<UserClanChestShallow>& fields) {
    fields.Add("clan_chest_id", &UserClanChestShallow::clanChestId)
        .Add("receive_date", &UserClanChestShallow::receiveDate)
        .Add("thanks_username", &UserClanChestShallow::thanksUsername)
        .Add("message", &UserClanChestShallow::message);
}

void ClanChestRewardStats::Describe(Fields<ClanChestRewardStats>& fields) {
    fields.Add("group_id", &ClanChestRewardStats::groupId)
        .Add("level", &ClanChestRewardStats::level)
        .Add("experience", &ClanChestRewardStats::experience)
        .Add("level_experience_start", &ClanChestRewardStats::levelExperienceStart)
        .Add("level_experience_end", &ClanChestRewardStats::levelExperienceEnd)
        .Add("keys", &ClanChestRewardStats::keys)
        .Add("displayed_asset", &ClanChestRewardStats::displayedAsset);
}

std::string ClanChestRewardStatsExtension::GetActiveDisplayedAsset(const ClanChestRewardStats& stats) {
    // An asset "gift" becomes "gift_active" here and "gift_inactive" in the method below.
    return stats.displayedAsset + "_active";
}

std::string ClanChestRewardStatsExtension::GetInactiveDisplayedAsset(const ClanChestRewardStats& stats) {
    return stats.displayedAsset + "_inactive";
}

void ClanChestPacket::Describe(Fields<ClanChestPacket>& fields) {
    fields.Add("user_clan_chest_reward_stats", &ClanChestPacket::userClanChestRewardStats);
}

} // namespace Pellory
