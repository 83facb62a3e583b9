/*
 * Works out the player's standing in a group from two sources: the membership in `GroupStore` and
 * the table of roles in `TechTreeStore`. It stores nothing itself, so the answers follow both
 * sources as they change. A membership also exists while a request to join is pending, so being a
 * member means having one whose role is not the pending role.
 */
#include "game/groups/model/group_service.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"

namespace Pellory {
namespace {

const UserGroupInfo* Membership() {
    return GroupStore::Instance().groupInfo.Val().Get();
}

} // namespace

// Reads the table each time. It has only a few rows, so this is fast enough without a cache.
int GroupService::RoleNumberOfType(std::string_view roleType) {
    int roleNumber = GroupRole::NO_ROLE;
    if (const AccessibleTechTree* tables = TechTreeStore::TryTables()) {
        for (const Ref<GroupRole>& row : tables->groupRoles.ActiveRows()) {
            // If several roles have this type, the last one counts.
            if (row->roleType == roleType)
                roleNumber = row->role;
        }
    }
    return roleNumber;
}

std::vector<Ref<GroupRole>> GroupService::GetMemberRoles() {
    std::vector<Ref<GroupRole>> roles = TechTreeStore::Tables().groupRoles.ActiveRows();
    // Changes only the local list, and not the table.
    std::erase_if(roles, [](const Ref<GroupRole>& role) { return GroupRoleExtension::IsPending(*role); });
    return roles;
}

// Without the table, the pending role is `NO_ROLE`, and a pending player would count as a member.
// `GroupStore` therefore ignores memberships that arrive before the table.
bool GroupService::IsInGroup() {
    return Membership() && Membership()->role != GetPendingRole();
}

bool GroupService::IsPendingInGroup() {
    return Membership() && Membership()->role == GetPendingRole();
}

bool GroupService::IsGroupOwner() {
    return Membership() && Membership()->role == GetOwnerRole();
}

bool GroupService::IsMyGroup(std::optional<int> groupId, bool includePending) {
    return Membership() && Membership()->groupId == groupId && (includePending || IsInGroup());
}

std::optional<std::string> GroupService::GetGroupTag() {
    return IsInGroup() ? std::optional(Membership()->groupTag) : std::nullopt;
}

bool GroupService::HasPermission(GroupRolePower power) {
    // `role` is null without a membership, so the row is checked before its permissions are read.
    const Ref<GroupRole> role = Membership() ? GroupExtension::GetGroupRole(Membership()->role) : nullptr;
    return IsActiveRow(role) && std::ranges::count(role->permissionIds, power) > 0;
}

// The comparison is strict: with role 2, the player can administrate role 3 but not role 2.
bool GroupService::CanAdministrateRole(int role) {
    // More senior roles have lower numbers.
    return Membership() && Membership()->role < role;
}

Dictionary<int, int> GroupService::GetRoleMemberCounts(const std::vector<Ref<PelloryGroupMember>>& members) {
    Dictionary<int, int> counts;
    // Members with the roles 1, 3 and 3 give 1 for role 1 and 2 for role 3. Roles without members
    // get no entry.
    for (const Ref<PelloryGroupMember>& member : members)
        ++counts[member->role];
    return counts;
}

} // namespace Pellory
