#include "game/groups/model/group_store.h"

#include "app/achievements/achievement_controller.h"
#include "app/base_application.h"
#include "game/core/records/game_state.h"
#include "game/core/records/user.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_prerequisites.h"
#include "net/remote_client.h"

namespace Pellory {
namespace {

std::optional<int> GroupIdOf(const Ref<UserGroupInfo>& membership) {
    return membership ? std::optional(membership->groupId) : std::nullopt;
}

bool AsksForJoinRequests(const RequestView& request) {
    const size_t start = request.uri.find_first_not_of('/');
    return start != std::string::npos && request.uri.substr(start) == GroupAPI::GetJoinRequestsPath;
}

} // namespace

GroupStore::GroupStore() {
    storeTrx.AddAll(group, groupInfo);
    AddResponseHook("group", {this, &GroupStore::OnGroupUpdate});
    AddResponseHook("group_info", {this, &GroupStore::OnGroupInfoUpdate});
    MirrorMember("group_member_info", groupMemberInfo);
    MirrorMember("group_coordinate", groupCoordinate);
    MirrorMember("group_invite_count", groupInviteCount);
    MirrorMember("group_invite_unread_count", groupInviteUnreadCount);
    // Added after the observables above, so its observers are notified after theirs.
    storeTrx.Add(activeGroupId);
    // This hook also receives the call that was answered. `OnJoinRequestsUpdate` checks by it whether "users" are the
    // players who want to join the group.
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest("users",
                                                                             {this, &GroupStore::OnJoinRequestsUpdate});

    AddPrerequisiteGroup<ClanRanksPrerequisiteGroupFactory>(groupInfo);
}

void GroupStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    OnGroupInfoUpdate(gameState.groupInfo);
    groupInviteCount.SetVal(gameState.groupInviteCount);
    groupInviteUnreadCount.SetVal(gameState.groupInviteUnreadCount);
}

void GroupStore::OnGroupUpdate(const Ref<Group>& newGroup) {
    // Sets null first, because two records of a group with the same id count as equal. `SetVal` would otherwise ignore
    // a new record of the same group.
    const TransactionScope transaction(group);
    group.SetVal(nullptr);
    group.SetVal(newGroup);
}

void GroupStore::OnGroupInfoUpdate(const Ref<UserGroupInfo>& membership) {
    // Ignores the membership while the table of roles is missing. Without the table, a member can't be distinguished
    // from a player whose request to join is pending.
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    if (!tables || tables->groupRoles.IsEmpty())
        return;

    const TransactionScope transaction(storeTrx);
    const std::optional<int> groupId = GroupIdOf(membership);
    // Removes the data about the former group. Also does so if the player already had no membership, because a late
    // answer may have brought data about the former group again.
    const bool hasNoMembership = !groupId;
    if (hasNoMembership || groupId != GroupIdOf(groupInfo))
        ForgetOtherGroups(/*newGroupId=*/groupId);
    groupInfo.SetVal(membership);
    activeGroupId.SetVal(GroupService::IsInGroup() ? groupId : std::nullopt);

    AchievementController* achievements = AchievementController::TryInstance();
    if (activeGroupId.Val() && achievements)
        achievements->TryUnlock("join_crew", /*value=*/1);
}

void GroupStore::ForgetOtherGroups(std::optional<int> newGroupId) {
    // The answer with the new membership may also contain the new group's data. The hook for "group" runs before the
    // one for "group_info", so `group` may already be the new group, and then stays. The hooks for the other two fields
    // run after both.
    if (group.Val() && group.Val()->id != newGroupId)
        group.SetVal(nullptr);
    groupMemberInfo.SetVal(nullptr);
    groupCoordinate.SetVal(nullptr);
}

void GroupStore::OnJoinRequestsUpdate(const std::vector<Ref<User>>& users, const std::optional<RequestView>& request) {
    if (!request || !AsksForJoinRequests(*request) || !groupMemberInfo.Val())
        return;
    groupMemberInfo.Val()->joinRequestCount = static_cast<int>(users.size());
    groupMemberInfo.NotifyObservers();
}

} // namespace Pellory
