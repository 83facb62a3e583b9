#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct Group;
struct User;

/// The fields that all kinds of invitations to a group have in common.
struct BaseGroupInvitation : Object {
    int inviteId = 0;
    int groupId = 0;
    int fromUserId = 0;
    std::string fromUsername;
    int toUserId = 0;
    int64_t expireDate = 0;
    bool read = false;

    static void Describe(Fields<BaseGroupInvitation>& fields);
};

struct GroupInvitation : BaseGroupInvitation {
    std::string groupName;
    Ref<Group> group;

    static void Describe(Fields<GroupInvitation>& fields);
};

/// An invitation that the player has received.
struct ReceivedGroupInvitation : BaseGroupInvitation {
    Ref<Group> group;

    static void Describe(Fields<ReceivedGroupInvitation>& fields);
};

/// An invitation that the player's group has sent.
struct SentGroupInvitation : BaseGroupInvitation {
    Ref<User> toUser;

    static void Describe(Fields<SentGroupInvitation>& fields);
};

struct GroupInvitePacket : Object {
    std::vector<Ref<SentGroupInvitation>> sentGroupInvites;

    static void Describe(Fields<GroupInvitePacket>& fields);
};

struct UserGroupInvitePacket : Object {
    std::vector<Ref<ReceivedGroupInvitation>> groupInvites;

    static void Describe(Fields<UserGroupInvitePacket>& fields);
};

} // namespace Pellory
