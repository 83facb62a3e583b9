/*
 * Describes the serialized form of invitations to groups and of the packets that list them. The
 * three concrete kinds begin with the fields of `BaseGroupInvitation`, so a field added there
 * reaches all of them. They differ in what they attach: received invitations carry the group,
 * while sent ones carry the invited user.
 */
#include "game/groups/records/group_invitation.h"

#include "game/core/records/user.h"
#include "game/groups/records/group.h"
#include "runtime/fields.h"

namespace Pellory {

void BaseGroupInvitation::Describe(Fields<BaseGroupInvitation>& fields) {
    fields.Add("invite_id", &BaseGroupInvitation::inviteId)
        .Add("group_id", &BaseGroupInvitation::groupId)
        .Add("from_user_id", &BaseGroupInvitation::fromUserId)
        .Add("from_username", &BaseGroupInvitation::fromUsername)
        .Add("to_user_id", &BaseGroupInvitation::toUserId)
        .Add("expire_date", &BaseGroupInvitation::expireDate)
        .Add("read", &BaseGroupInvitation::read);
}

// Has the group's name as a field of its own besides the `group` record, so the two are read
// independently and `groupName` doesn't depend on `group` being present.
void GroupInvitation::Describe(Fields<GroupInvitation>& fields) {
    fields.Inherit<BaseGroupInvitation>()
        .Add("group_name", &GroupInvitation::groupName)
        .Add("group", &GroupInvitation::group);
}

void ReceivedGroupInvitation::Describe(Fields<ReceivedGroupInvitation>& fields) {
    fields.Inherit<BaseGroupInvitation>().Add("group", &ReceivedGroupInvitation::group);
}

void SentGroupInvitation::Describe(Fields<SentGroupInvitation>& fields) {
    fields.Inherit<BaseGroupInvitation>().Add("to_user", &SentGroupInvitation::toUser);
}

void GroupInvitePacket::Describe(Fields<GroupInvitePacket>& fields) {
    fields.Add("sent_group_invites", &GroupInvitePacket::sentGroupInvites);
}

void UserGroupInvitePacket::Describe(Fields<UserGroupInvitePacket>& fields) {
    fields.Add("group_invites", &UserGroupInvitePacket::groupInvites);
}

} // namespace Pellory
