/*
 * Holds what the client learns about other players, in two subjects: profiles and heroes. Each has
 * one type for a single player and one for several players, which uses a dictionary.
 */
#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

// Sufficient for the Ref members below; reading a record's fields takes its full header.
struct Ally;
struct AllyStatsInfo;
struct User;
struct UserGroupInfo;
struct UserHeroShallow;
struct UserLeaderboardInfo;

/// Another player's public profile.
struct OtherUser : Object {
    Ref<User> user;
    Ref<UserGroupInfo> groupInfo;
    // Not optional, unlike many lists in GameState, so a missing list can't be told from an empty
    // one.
    std::vector<Ref<Ally>> allies;
    Ref<AllyStatsInfo> allyStatsInfo;
    Ref<UserLeaderboardInfo> userLeaderboardInfo;

    static void Describe(Fields<OtherUser>& fields);
};

struct OtherUserPacket : Object {
    Ref<OtherUser> otherUser;

    static void Describe(Fields<OtherUserPacket>& fields);
};

struct OtherUsersPacket : Object {
    Dictionary<int, Ref<OtherUser>> otherUsers;

    static void Describe(Fields<OtherUsersPacket>& fields);
};

/// Another player's heroes.
struct OtherUserInfo : Object {
    std::vector<Ref<UserHeroShallow>> heroShallowStats;

    static void Describe(Fields<OtherUserInfo>& fields);
};

struct OtherUsersHeroesInfo : Object {
    /// The keys are user ids.
    Dictionary<int, std::vector<Ref<UserHeroShallow>>> otherUsersHeroesShallowStats;

    static void Describe(Fields<OtherUsersHeroesInfo>& fields);
};

} // namespace Pellory
