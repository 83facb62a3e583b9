#pragma once

#include "app/stores/base_store.h"

namespace Pellory {

struct GameState;
struct Group;
struct GroupCoordinate;
struct GroupMemberInfo;
struct User;
struct UserGroupInfo;

/// The player's own group, and the player's membership in it. `GroupService` answers questions about the membership.
class GroupStore : public BaseStore<GroupStore> {
public:
    GroupStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// The player's membership. Null if they are in no group. Also set while a request to join is pending.
    ObservableObject<Ref<UserGroupInfo>> groupInfo;

    /// This and the next two observables become null when the player leaves the group or moves to another one, until
    /// the server has sent new values.
    ObservableObject<Ref<Group>> group;
    ObservableObject<Ref<GroupMemberInfo>> groupMemberInfo;
    ObservableObject<Ref<GroupCoordinate>> groupCoordinate;

    /// The number of requests to join that the player may accept as a member of a group. If they have no group, the
    /// number of invitations that they have received. `groupInviteUnreadCount` counts only invitations that the player
    /// has not seen yet.
    ObservableObject<int> groupInviteCount;
    ObservableObject<int> groupInviteUnreadCount;

    /// The id of the group of which the player is a member. Null while a request to join is pending.
    ObservableObject<std::optional<int>> activeGroupId;

private:
    void OnGroupUpdate(const Ref<Group>& newGroup);
    void OnGroupInfoUpdate(const Ref<UserGroupInfo>& membership);
    void OnJoinRequestsUpdate(const std::vector<Ref<User>>& users, const std::optional<RequestView>& request);
    void ForgetOtherGroups(std::optional<int> newGroupId);
};

} // namespace Pellory
