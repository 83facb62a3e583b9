#pragma once

#include "runtime/fields.h"

// The records that every game shares, and from which a game derives its own.

namespace Nuvo {

/// The server's answer to a login. A token is empty if the server didn't send it.
struct BaseLoginPacket : Object {
    static void Describe(Fields<BaseLoginPacket>& fields);

    std::string refreshToken;
    std::string accessToken;
};

struct GameUser : Object {
    static void Describe(Fields<GameUser>& fields);

    int userId = 0;
    std::string username;
    int avatarId = 0;
    int avatarType = 0;
};

struct BaseAllyStatsInfo : Object {
    static void Describe(Fields<BaseAllyStatsInfo>& fields);

    int count = 0;
    int maxCount = 0;
    int64_t totalCost = 0;
};

/// A hero whom a player offers for hire. `userId` is the id of this player. `Owner` is the record of the player who has
/// hired the hero.
template <class Owner>
struct BaseAlly : Object {
    static void Describe(Fields<BaseAlly>& fields) {
        fields.Add("user_id", &BaseAlly::userId)
            .Add("username", &BaseAlly::username)
            .Add("avatar_id", &BaseAlly::avatarId)
            .Add("avatar_type", &BaseAlly::avatarType)
            .Add("owner", &BaseAlly::owner)
            .Add("cost", &BaseAlly::cost)
            .Add("previous_cost", &BaseAlly::previousCost);
    }

    int userId = 0;
    std::string username;
    int avatarId = 0;
    int avatarType = 0;
    Ref<Owner> owner;
    int64_t cost = 0;
    int64_t previousCost = 0;
};

} // namespace Nuvo
