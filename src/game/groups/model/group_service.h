#pragma once

#include "game/groups/records/group_role.h"

namespace Pellory {

struct PelloryGroupMember;

/// Answers questions about the player's membership in a group, and about the player's role there.
class GroupService {
public:
    static constexpr const char* DEFAULT_LANGUAGE = "en";

    /// This and the next two functions return the role of new members, of players who have asked to join, and of the
    /// group's owner. They return `GroupRole::NO_ROLE` if the table has no such active role.
    static int GetStartingRole() { return RoleNumberOfType(GroupRole::STARTING); }
    static int GetPendingRole() { return RoleNumberOfType(GroupRole::PENDING); }
    static int GetOwnerRole() { return RoleNumberOfType(GroupRole::OWNER); }

    /// Returns the active roles that a member can have, in the order of the table.
    static std::vector<Ref<GroupRole>> GetMemberRoles();

    /// Whether the player is a member of a group. Players whose request to join is still pending are not.
    static bool IsInGroup();
    static bool IsPendingInGroup();
    static bool IsGroupOwner();
    static bool IsMyGroup(std::optional<int> groupId, bool includePending = false);

    /// Returns the tag of the player's group, or null if the player is not a member of one.
    static std::optional<std::string> GetGroupTag();
    static bool IsMyGroupTag(std::string_view tag) { return !tag.empty() && GetGroupTag() == tag; }

    static bool HasPermission(GroupRolePower power);
    /// Whether the player's own role is senior to `role`.
    static bool CanAdministrateRole(int role);

    /// Returns how many members have each role. The keys are the values of `GroupRole::role`.
    static Dictionary<int, int> GetRoleMemberCounts(const std::vector<Ref<PelloryGroupMember>>& members);

private:
    static int RoleNumberOfType(std::string_view roleType);
};

} // namespace Pellory
