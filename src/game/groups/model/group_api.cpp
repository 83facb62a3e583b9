/*
 * Sends the requests about groups: finding, creating and editing them, joining and leaving, roles,
 * and invitations. Each method packs its arguments into named fields and hands them to `Call` with
 * both callbacks. Where the success callback has a parameter, the caller gets a record. Changes to
 * the player's own group arrive through the response hooks of `GroupStore`, which look for fields
 * such as "group" and "group_info". No method here changes the client's state itself.
 */
#include "game/groups/model/group_api.h"

#include "game/core/records/user.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_invitation.h"
#include "game/groups/records/groups_packet.h"
#include "game/groups/records/pellory_group_member.h"

namespace Pellory {

void GroupAPI::GetGroup(int groupId, RemoteSuccessCallback<Ref<Group>> success, RemoteFailureCallback<> failure,
                        bool retry) {
    Call("game/group/get_group/", {{"group_id", groupId}}, success, failure, OverSocket(retry));
}

void GroupAPI::GetMembers(int groupId, RemoteSuccessCallback<Ref<GroupMembersPacket>> success,
                          RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/get_members/", {{"group_id", groupId}}, success, failure, OverSocket(retry));
}

// The callback gets no result. Callers find the status in `GroupStore`, whose hook reads the
// membership from "group_info".
void GroupAPI::GetUserGroupStatus(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/get_user_group_status_v2/", {}, success, failure, OverSocket(retry));
}

void GroupAPI::SearchGroups(const std::string& name, RemoteSuccessCallback<Ref<GroupsPacket>> success,
                            RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/search_groups/", {{"name", name}}, success, failure, OverSocket(retry));
}

void GroupAPI::GetRecommendedGroups(const std::string& language, RemoteSuccessCallback<Ref<GroupsPacket>> success,
                                    RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/get_recommended_groups/", {{"language", language}}, success, failure, OverSocket(retry));
}

void GroupAPI::CreateGroup(const std::string& name, const std::string& tag, const std::string& description,
                           bool autoAcceptJoin, bool allowJoin, bool usePoints, const std::string& language,
                           RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    // The player pays for the group, so the call must not take effect twice.
    Call("game/group/create_group/",
         {{"name", name},
          {"description", description},
          {"tag", tag},
          {"auto_accept_join", autoAcceptJoin},
          {"allow_join", allowJoin},
          {"use_points", usePoints},
          {"language", language}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// Sends only the values that are set. For example, changes with just `allowJoin` set to false give
// the group id and `allow_join` with false, and the other settings are not mentioned.
void GroupAPI::EditGroup(int groupId, const GroupChanges& changes, RemoteSuccessCallback<> success,
                         RemoteFailureCallback<> failure, bool retry) {
    const DictionaryRef data{{"group_id", groupId}};
    // Tests whether a description is present, not whether it has text, so an empty one is sent
    // too.
    if (changes.description)
        data.Add("description", changes.description);
    // The language is a plain string, so empty stands for no change. An empty language can
    // therefore not be sent.
    if (!changes.language.empty())
        data.Add("language", changes.language);
    // This also holds for an `allowJoin` of false, because it asks whether the optional has a
    // value. Testing `*changes.allowJoin` instead would drop each change to false.
    if (changes.allowJoin)
        data.Add("allow_join", changes.allowJoin);
    if (changes.autoAcceptJoin)
        data.Add("auto_accept_join", changes.autoAcceptJoin);
    if (changes.avatarId)
        data.Add("avatar_id", changes.avatarId);
    // Also sent if nothing was set, then with the group id alone.
    Call("game/group/edit_group/", data, success, failure, OverSocket(retry));
}

// Sends no group id, so the server must work out the group from the player who calls.
void GroupAPI::SetGroupCoordinate(int x, int y, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                  bool retry) {
    Call("game/group/set_group_coordinate/", {{"x", x}, {"y", y}}, success, failure, OverSocket(retry));
}

void GroupAPI::ChangeGroupOwner(int groupId, int newOwnerId, RemoteSuccessCallback<> success,
                                RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/change_group_owner/", {{"group_id", groupId}, {"new_owner_id", newOwnerId}}, success, failure,
         OverSocket(retry));
}

// Nothing is cleared here. `GroupStore` drops the group's data once it is told of a new
// membership, or of none.
void GroupAPI::DeleteGroup(int groupId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/delete_group/", {{"group_id", groupId}}, success, failure, OverSocket(retry));
}

void GroupAPI::RequestJoin(int groupId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    // Asks for the player's status in the answer, so that `GroupStore` can learn at once whether
    // the player is a member or still pending.
    Call("game/group/request_join/", {{"group_id", groupId}, {"include_status", true}}, success, failure,
         OverSocket(retry));
}

void GroupAPI::LeaveGroup(int groupId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/leave_group/", {{"group_id", groupId}}, success, failure, OverSocket(retry));
}

void GroupAPI::GetJoinRequests(int groupId, RemoteSuccessCallback<Ref<UsersPacket>> success,
                               RemoteFailureCallback<> failure, bool retry) {
    // Uses the shared constant because `GroupStore::OnJoinRequestsUpdate` recognizes this call by
    // its path. It then sets `joinRequestCount` to the number of users in the answer, so 3 users
    // give 3. With a different path here, the count would no longer follow.
    Call(GetJoinRequestsPath, {{"group_id", groupId}}, success, failure, OverSocket(retry));
}

// Passes the member's record to the callback, so a caller can add it to a list without calling
// `GetMembers` again. `RejectJoin` has no such result.
void GroupAPI::AcceptJoin(int groupId, int memberId, RemoteSuccessCallback<Ref<PelloryGroupMember>> success,
                          RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/accept_join/", {{"group_id", groupId}, {"member_id", memberId}}, success, failure,
         OverSocket(retry));
}

void GroupAPI::RejectJoin(int groupId, int memberId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                          bool retry) {
    Call("game/group/reject_join/", {{"group_id", groupId}, {"member_id", memberId}}, success, failure,
         OverSocket(retry));
}

// `role` is a number as in `GroupRole::role`, not an index into `GroupService::GetMemberRoles()`.
// Lower numbers are more senior.
void GroupAPI::SetMemberRole(int groupId, int memberId, int role,
                             RemoteSuccessCallback<Ref<PelloryGroupMember>> success, RemoteFailureCallback<> failure,
                             bool retry) {
    Call("game/group/set_member_role/", {{"group_id", groupId}, {"member_id", memberId}, {"role", role}}, success,
         failure, OverSocket(retry));
}

void GroupAPI::DropMember(int groupId, int memberId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                          bool retry) {
    Call("game/group/drop_member/", {{"group_id", groupId}, {"member_id", memberId}}, success, failure,
         OverSocket(retry));
}

void GroupAPI::GetInvitesForUser(RemoteSuccessCallback<Ref<UserGroupInvitePacket>> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/get_invites_for_user/", DictionaryRef(), success, failure, OverSocket(retry));
}

// The invited player names the invitation by its own id, next to the group. `CancelInvite` instead
// takes the same two values as `SendInvite`, the group and the invited player.
void GroupAPI::AcceptInvite(int groupId, int inviteId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                            bool retry) {
    Call("game/group/accept_invite/", {{"group_id", groupId}, {"invite_id", inviteId}}, success, failure,
         OverSocket(retry));
}

void GroupAPI::RejectInvite(int groupId, int inviteId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                            bool retry) {
    Call("game/group/reject_invite/", {{"group_id", groupId}, {"invite_id", inviteId}}, success, failure,
         OverSocket(retry));
}

void GroupAPI::GetGroupInvitations(int groupId, RemoteSuccessCallback<Ref<GroupInvitePacket>> success,
                                   RemoteFailureCallback<> failure, bool retry) {
    Call("game/group/get_group_invitations/", {{"group_id", groupId}}, success, failure, OverSocket(retry));
}

void GroupAPI::SendInvite(int groupId, int toUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                          bool retry) {
    Call("game/group/send_invite/", {{"group_id", groupId}, {"to_user_id", toUserId}}, success, failure,
         OverSocket(retry));
}

void GroupAPI::CancelInvite(int groupId, int toUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                            bool retry) {
    Call("game/group/cancel_invite/", {{"group_id", groupId}, {"to_user_id", toUserId}}, success, failure,
         OverSocket(retry));
}

} // namespace Pellory
