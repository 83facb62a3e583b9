/*
 * Declares the requests about groups, from searching and creating a group to managing its members
 * and invitations. Searches and lists pass their records to the success callback. Joining, leaving
 * and editing have a success callback without a parameter, and the player's new membership is then
 * read from `GroupStore`. `EditGroup` takes its changes in a `GroupChanges`, so that a caller sets
 * only what should differ.
 */
#pragma once

#include "net/base_api.h"

namespace Pellory {

// Declarations suffice for the callback types. Code that reads a result must include the header of
// that record.
struct Group;
struct GroupInvitePacket;
struct GroupMembersPacket;
struct GroupsPacket;
struct PelloryGroupMember;
struct UserGroupInvitePacket;
struct UsersPacket;

/// The changes to a group. Values that are not set stay as they are. The name and the tag of a group can't be changed.
struct GroupChanges {
    // Set but empty is a change too: `EditGroup` then sends an empty description.
    std::optional<std::string> description;
    /// Empty if the language stays as it is.
    std::string language;
    // Has three states: true, false, or no value for no change. The same goes for
    // `autoAcceptJoin`.
    std::optional<bool> allowJoin;
    std::optional<bool> autoAcceptJoin;
    std::optional<int> avatarId;
};

/// The server calls about groups. The hooks of `GroupStore` receive the changes to the player's own group.
class GroupAPI : public BaseAPI {
public:
    // Must have no leading slash. `GroupStore` strips the slashes at the start of the answered
    // request's path and compares the rest with this, so "/game/group/get_join_requests/" matches.
    // The slash at the end is part of the comparison and must stay.
    static constexpr const char* GetJoinRequestsPath = "game/group/get_join_requests/";

    static void GetGroup(int groupId, RemoteSuccessCallback<Ref<Group>> success, RemoteFailureCallback<> failure,
                         bool retry);
    static void GetMembers(int groupId, RemoteSuccessCallback<Ref<GroupMembersPacket>> success,
                           RemoteFailureCallback<> failure, bool retry);
    static void GetUserGroupStatus(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void SearchGroups(const std::string& name, RemoteSuccessCallback<Ref<GroupsPacket>> success,
                             RemoteFailureCallback<> failure, bool retry);
    static void GetRecommendedGroups(const std::string& language, RemoteSuccessCallback<Ref<GroupsPacket>> success,
                                     RemoteFailureCallback<> failure, bool retry);

    // Three flags follow each other, and the compiler can't tell if two are swapped.
    // `autoAcceptJoin` comes before `allowJoin` here, the other way round than in `GroupChanges`.
    static void CreateGroup(const std::string& name, const std::string& tag, const std::string& description,
                            bool autoAcceptJoin, bool allowJoin, bool usePoints, const std::string& language,
                            RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void EditGroup(int groupId, const GroupChanges& changes, RemoteSuccessCallback<> success,
                          RemoteFailureCallback<> failure, bool retry);
    static void SetGroupCoordinate(int x, int y, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                   bool retry);
    static void ChangeGroupOwner(int groupId, int newOwnerId, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void DeleteGroup(int groupId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);

    /// Asks the group to let the player join. After this has succeeded, `GroupStore::activeGroupId` shows whether the
    /// player is already a member. If not, the group has yet to accept the request.
    static void RequestJoin(int groupId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void LeaveGroup(int groupId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);

    // The answer also updates the number of join requests in `GroupStore::groupMemberInfo`, if
    // that is not null.
    static void GetJoinRequests(int groupId, RemoteSuccessCallback<Ref<UsersPacket>> success,
                                RemoteFailureCallback<> failure, bool retry);
    static void AcceptJoin(int groupId, int memberId, RemoteSuccessCallback<Ref<PelloryGroupMember>> success,
                           RemoteFailureCallback<> failure, bool retry);
    static void RejectJoin(int groupId, int memberId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                           bool retry);
    // The first three arguments are all plain integers, so a call with a swapped order still
    // compiles.
    static void SetMemberRole(int groupId, int memberId, int role,
                              RemoteSuccessCallback<Ref<PelloryGroupMember>> success, RemoteFailureCallback<> failure,
                              bool retry);
    static void DropMember(int groupId, int memberId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                           bool retry);

    // Takes no group id, as it asks for the player's own invitations. `GetGroupInvitations` asks
    // for those of one group.
    static void GetInvitesForUser(RemoteSuccessCallback<Ref<UserGroupInvitePacket>> success,
                                  RemoteFailureCallback<> failure, bool retry);
    static void AcceptInvite(int groupId, int inviteId, RemoteSuccessCallback<> success,
                             RemoteFailureCallback<> failure, bool retry);
    static void RejectInvite(int groupId, int inviteId, RemoteSuccessCallback<> success,
                             RemoteFailureCallback<> failure, bool retry);
    static void GetGroupInvitations(int groupId, RemoteSuccessCallback<Ref<GroupInvitePacket>> success,
                                    RemoteFailureCallback<> failure, bool retry);
    static void SendInvite(int groupId, int toUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                           bool retry);
    static void CancelInvite(int groupId, int toUserId, RemoteSuccessCallback<> success,
                             RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
