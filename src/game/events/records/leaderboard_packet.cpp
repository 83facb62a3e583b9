/*
 * Binds text keys to the members of the leaderboard and season score packets, and converts a
 * leaderboard row into a User. The leaderboard packet has one pair of keys for each kind of
 * ranking: a list of leaders and a single entry with the same row type. Both the rows for players
 * and those for crews build on the keys of LeaderboardDataItem.
 */
#include "game/events/records/leaderboard_packet.h"

#include "game/core/records/user.h"
#include "runtime/fields.h"

namespace Pellory {

void LeaderboardUser::Describe(Fields<LeaderboardUser>& fields) {
    // Rank and both scores come from the base entry, so only the player's own data is added here.
    fields.Inherit<LeaderboardDataItem>()
        .Add("user_id", &LeaderboardUser::userId)
        .Add("username", &LeaderboardUser::username)
        .Add("group_name", &LeaderboardUser::groupName)
        .Add("group_id", &LeaderboardUser::groupId)
        .Add("group_tag", &LeaderboardUser::groupTag)
        .Add("avatar_id", &LeaderboardUser::avatarId)
        .Add("avatar_type", &LeaderboardUser::avatarType);
}

void LeaderboardPacket::Describe(Fields<LeaderboardPacket>& fields) {
    // The keys that begin with "user_" hold LeaderboardUser rows, and those that begin with
    // "group_" hold LeaderboardGroupDataItem rows, also where the key ends in "user_info".
    fields.Add("user_power_leaderboard_leaders", &LeaderboardPacket::userPowerLeaderboardLeaders)
        .Add("user_troopkill_leaderboard_leaders", &LeaderboardPacket::userTroopkillLeaderboardLeaders)
        .Add("user_status_leaderboard_leaders", &LeaderboardPacket::userStatusLeaderboardLeaders)
        .Add("group_power_leaderboard_leaders", &LeaderboardPacket::groupPowerLeaderboardLeaders)
        .Add("group_status_leaderboard_leaders", &LeaderboardPacket::groupStatusLeaderboardLeaders)
        .Add("user_power_leaderboard_user_info", &LeaderboardPacket::userPowerLeaderboardUserInfo)
        .Add("user_troopkill_leaderboard_user_info", &LeaderboardPacket::userTroopkillLeaderboardUserInfo)
        .Add("user_status_leaderboard_user_info", &LeaderboardPacket::userStatusLeaderboardUserInfo)
        .Add("group_power_leaderboard_user_info", &LeaderboardPacket::groupPowerLeaderboardUserInfo)
        .Add("group_status_leaderboard_user_info", &LeaderboardPacket::groupStatusLeaderboardUserInfo);
}

void UserRuleRealmScore::Describe(Fields<UserRuleRealmScore>& fields) {
    fields.Add("season_id", &UserRuleRealmScore::seasonId)
        .Add("season_name", &UserRuleRealmScore::seasonName)
        .Add("season_start_date", &UserRuleRealmScore::seasonStartDate)
        .Add("score", &UserRuleRealmScore::score);
}

void UserRuleRealmScoresPacket::Describe(Fields<UserRuleRealmScoresPacket>& fields) {
    fields.Add("user_rule_realm_scores", &UserRuleRealmScoresPacket::userRuleRealmScores);
}

Ref<User> LeaderboardUserExtension::ToUser(const LeaderboardUser& entry) {
    const Ref<User> user = User::Of(entry);
    // The crew's id and tag are set on the new user after User::Of. The entry's groupName isn't
    // copied here.
    user->groupId = entry.groupId;
    user->groupTag = entry.groupTag;
    return user;
}

} // namespace Pellory
