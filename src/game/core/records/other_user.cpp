/*
 * Maps the profiles and hero lists of other players to their keys. The packets nest:
 * OtherUserPacket and OtherUsersPacket contain OtherUser records, whose own fields are described
 * by OtherUser::Describe.
 */
#include "game/core/records/other_user.h"

#include "game/events/records/leaderboard_entry.h"
#include "game/groups/records/ally.h"
#include "game/groups/records/group.h"
#include "game/heroes/records/user_hero.h"
#include "runtime/fields.h"

namespace Pellory {

void OtherUser::Describe(Fields<OtherUser>& fields) {
    fields.Add("user", &OtherUser::user)
        .Add("group_info", &OtherUser::groupInfo)
        .Add("allies", &OtherUser::allies)
        .Add("ally_stats_info", &OtherUser::allyStatsInfo)
        .Add("user_leaderboard_info", &OtherUser::userLeaderboardInfo);
}

void OtherUserPacket::Describe(Fields<OtherUserPacket>& fields) {
    fields.Add("other_user", &OtherUserPacket::otherUser);
}

void OtherUsersPacket::Describe(Fields<OtherUsersPacket>& fields) {
    fields.Add("other_users", &OtherUsersPacket::otherUsers);
}

// Covers the heroes of a single player, so the list stands directly under its key without a user
// id.
void OtherUserInfo::Describe(Fields<OtherUserInfo>& fields) {
    fields.Add("hero_shallow_stats", &OtherUserInfo::heroShallowStats);
}

// Here the lists are grouped by user id, and each value is the bare hero list, not an
// OtherUserInfo.
void OtherUsersHeroesInfo::Describe(Fields<OtherUsersHeroesInfo>& fields) {
    fields.Add("other_users_heroes_shallow_stats", &OtherUsersHeroesInfo::otherUsersHeroesShallowStats);
}

} // namespace Pellory
