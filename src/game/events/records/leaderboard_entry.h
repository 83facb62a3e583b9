#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <optional>

namespace Pellory {

/// Base of the entries of a leaderboard.
struct LeaderboardDataItem : Object {
    /// Empty for a player or a crew who isn't ranked.
    std::optional<int> rank;
    uint64_t score = 0;
    uint64_t ruleRealmScore = 0;

    static void Describe(Fields<LeaderboardDataItem>& fields);
};

struct LeaderboardGroupDataItem : LeaderboardDataItem {
    std::optional<int> groupId;
    std::optional<int> groupAvatarId;
    std::string groupName;
    std::string groupTag;

    static void Describe(Fields<LeaderboardGroupDataItem>& fields);
};

/// A player's score and rank, as part of the player's profile.
struct UserLeaderboardInfo : Object {
    int userId = 0;
    std::string username;
    std::optional<int> groupId;
    std::string groupTag;
    int avatarType = 0;
    int64_t avatarId = 0;
    int64_t score = 0;
    std::optional<int> rank;
    std::string groupName;

    static void Describe(Fields<UserLeaderboardInfo>& fields);
};

} // namespace Pellory
