#pragma once

#include "game/events/records/leaderboard_entry.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct User;

struct LeaderboardUser : LeaderboardDataItem {
    int userId = 0;
    std::string username;
    std::string groupName;
    std::optional<int> groupId;
    std::string groupTag;
    int avatarId = 0;
    int avatarType = 0;

    static void Describe(Fields<LeaderboardUser>& fields);
};

class LeaderboardUserExtension {
public:
    static Ref<User> ToUser(const LeaderboardUser& entry);
};

/// The answer to a request for one leaderboard. Only two members are filled: the leaders, in the order in which they
/// are shown, and the entry of the player or their crew, which may be null. If players are ranked by how many they own
/// of an item, the names of these members begin with "userStatus".
struct LeaderboardPacket : Object {
    std::vector<Ref<LeaderboardUser>> userPowerLeaderboardLeaders;
    std::vector<Ref<LeaderboardUser>> userTroopkillLeaderboardLeaders;
    std::vector<Ref<LeaderboardUser>> userStatusLeaderboardLeaders;
    std::vector<Ref<LeaderboardGroupDataItem>> groupPowerLeaderboardLeaders;
    std::vector<Ref<LeaderboardGroupDataItem>> groupStatusLeaderboardLeaders;
    Ref<LeaderboardUser> userPowerLeaderboardUserInfo;
    Ref<LeaderboardUser> userTroopkillLeaderboardUserInfo;
    Ref<LeaderboardUser> userStatusLeaderboardUserInfo;
    Ref<LeaderboardGroupDataItem> groupPowerLeaderboardUserInfo;
    Ref<LeaderboardGroupDataItem> groupStatusLeaderboardUserInfo;

    static void Describe(Fields<LeaderboardPacket>& fields);
};

/// The player's score in one season.
struct UserRuleRealmScore : Object {
    int seasonId = 0;
    std::string seasonName;
    uint64_t seasonStartDate = 0;
    uint64_t score = 0;

    static void Describe(Fields<UserRuleRealmScore>& fields);
};

struct UserRuleRealmScoresPacket : Object {
    std::vector<Ref<UserRuleRealmScore>> userRuleRealmScores;

    static void Describe(Fields<UserRuleRealmScoresPacket>& fields);
};

} // namespace Pellory
