/*
 * Binds text keys to the members of three leaderboard records, so that generic field code can
 * reach a member by its key. The crew entry builds on the keys of the base entry. The player's
 * profile record derives from Object instead, so it binds its own rank and score.
 */
#include "game/events/records/leaderboard_entry.h"

#include "runtime/fields.h"

namespace Pellory {

void LeaderboardDataItem::Describe(Fields<LeaderboardDataItem>& fields) {
    fields.Add("rank", &LeaderboardDataItem::rank)
        .Add("score", &LeaderboardDataItem::score)
        .Add("rule_realm_score", &LeaderboardDataItem::ruleRealmScore);
}

void LeaderboardGroupDataItem::Describe(Fields<LeaderboardGroupDataItem>& fields) {
    // Brings in rank, score and rule_realm_score, which the calls below don't repeat.
    fields.Inherit<LeaderboardDataItem>()
        .Add("group_id", &LeaderboardGroupDataItem::groupId)
        .Add("group_avatar_id", &LeaderboardGroupDataItem::groupAvatarId)
        .Add("group_name", &LeaderboardGroupDataItem::groupName)
        .Add("group_tag", &LeaderboardGroupDataItem::groupTag);
}

void UserLeaderboardInfo::Describe(Fields<UserLeaderboardInfo>& fields) {
    // This score is signed, unlike the unsigned one in LeaderboardDataItem.
    fields.Add("user_id", &UserLeaderboardInfo::userId)
        .Add("username", &UserLeaderboardInfo::username)
        .Add("group_id", &UserLeaderboardInfo::groupId)
        .Add("group_tag", &UserLeaderboardInfo::groupTag)
        .Add("avatar_type", &UserLeaderboardInfo::avatarType)
        .Add("avatar_id", &UserLeaderboardInfo::avatarId)
        .Add("score", &UserLeaderboardInfo::score)
        .Add("rank", &UserLeaderboardInfo::rank)
        .Add("group_name", &UserLeaderboardInfo::groupName);
}

} // namespace Pellory
