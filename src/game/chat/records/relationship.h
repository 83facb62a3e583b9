#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

struct User;

/// Another player who follows the player, whom the player follows, or both. Two players who follow each other are
/// friends.
struct Relationship : Object {
    int userId = 0;
    std::string username;
    int avatarType = 0;
    int avatarId = 0;
    bool isFollowed = false;
    bool isFollower = false;

    static void Describe(Fields<Relationship>& fields);
};

class RelationshipExtension {
public:
    static bool IsFriend(const Relationship& other) { return other.isFollowed && other.isFollower; }
    static bool HasOutgoingFriendRequest(const Relationship& other) { return other.isFollowed && !other.isFollower; }
    static bool IsBlocked(const Relationship& other);
    static bool IsOnline(const Relationship& other);
    static Ref<User> ToUser(const Relationship& other);
};

struct FriendsCountPacket : Object {
    int friendsCount = 0;

    static void Describe(Fields<FriendsCountPacket>& fields);
};

} // namespace Pellory
