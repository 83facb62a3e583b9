/*
 * Maps follow records and the friends count to their data keys, and answers questions about a
 * followed or following player. Whether that player is blocked or online comes from shared stores
 * and not from the record, so the answers can change while the record stays the same.
 */
#include "game/chat/records/relationship.h"

#include "game/chat/model/block_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/core/records/user.h"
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

bool RelationshipExtension::IsBlocked(const Relationship& other) {
    return BlockStoreUtils::IsBlockedUser(other.userId);
}

bool RelationshipExtension::IsOnline(const Relationship& other) {
    // An id that is missing from `onlineFriendIds` counts as offline.
    return RelationshipStore::Instance().onlineFriendIds.Contains(other.userId);
}

Ref<User> RelationshipExtension::ToUser(const Relationship& other) {
    return User::Of(other);
}

void FriendsCountPacket::Describe(Fields<FriendsCountPacket>& fields) {
    fields.Add("friends_count", &FriendsCountPacket::friendsCount);
}

} // namespace Pellory
