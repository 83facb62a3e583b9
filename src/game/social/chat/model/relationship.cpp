/*
 * Maps relationships and the friends count to their data keys, and converts a relationship to a
 * User. The keys are the contract with the data, so a field can be renamed in C++ as long as its
 * string stays the same. The conversion itself is left to User::Of.
 */
#include "game/social/chat/model/relationship.h"

#include "game/core/model/user.h"
#include "runtime/fields.h"

namespace Pellory {

void Relationship::Describe(Fields<Relationship>& fields) {
    fields.Add("user_id", &Relationship::userId)
        .Add("username", &Relationship::username)
        .Add("avatar_type", &Relationship::avatarType)
        .Add("avatar_id", &Relationship::avatarId)
        .Add("is_followed", &Relationship::isFollowed)
        .Add("is_follower", &Relationship::isFollower);
}

Ref<User> RelationshipExtension::ToUser(const Relationship& other) {
    return User::Of(other);
}

void FriendsCountPacket::Describe(Fields<FriendsCountPacket>& fields) {
    fields.Add("friends_count", &FriendsCountPacket::friendsCount);
}

} // namespace Pellory
