#pragma once

#include "app/stores/base_store.h"

namespace Pellory {

struct GameState;
struct Group;
struct GroupCoordinate;
struct GroupMemberInfo;
struct User;
struct UserGroupInfo;

/// The player's own group. Ask `GroupService` what follows from it.
class GroupStore : public BaseStore<GroupStore> {
public:
    GroupStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Null outside any group. It is also there while a request to join waits.
    ObservableObject<Ref<UserGroupInfo>> groupInfo;

    /// After a change of group these three are null until an answer brings them.
    ObservableObject<Ref<Group>> group;
    ObservableObject<Ref<GroupMemberInfo>> groupMemberInfo;
    ObservableObject<Ref<GroupCoordinate>> groupCoordinate;

    /// The first is shown to a member, the second to a player without a group.
    ObservableObject<int> groupInviteCount;
    ObservableObject<int> groupInviteUnreadCount;

    /// The group that has accepted the player.
    ObservableObject<std::optional<int>> activeGroupId;

private:
    void OnGroupUpdate(const Ref<Group>& card);
    void OnGroupInfoUpdate(const Ref<UserGroupInfo>& membership);
    void OnJoinRequestsUpdate(const std::vector<Ref<User>>& users, const std::optional<RequestView>& request);
    void ForgetOtherGroups(std::optional<int> groupId);
};

} // namespace Pellory
