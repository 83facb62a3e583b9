#pragma once

#include "game/groups/records/group_role.h"

namespace Pellory {

struct PelloryGroupMember;

/// What the player's membership means, by the table of roles.
class GroupService {
public:
    static constexpr const char* DEFAULT_LANGUAGE = "en";

    /// These three give `GroupRole::NO_ROLE` when the table has no active role of that type.
    static int GetStartingRole() { return GetTypedRole(GroupRole::STARTING); }
    static int GetPendingRole() { return GetTypedRole(GroupRole::PENDING); }
    static int GetOwnerRole() { return GetTypedRole(GroupRole::OWNER); }

    /// The ranks that a member can hold, in the order of the table.
    static std::vector<Ref<GroupRole>> GetMemberRoles();

    /// As an accepted member.
    static bool IsInGroup();
    static bool IsPendingInGroup();
    static bool IsGroupOwner();
    static bool IsMyGroup(std::optional<int> groupId, bool includePending = false);

    /// Nothing unless `IsInGroup`.
    static std::optional<std::string> GetGroupTag();
    static bool IsMyGroupTag(std::string_view tag) { return !tag.empty() && GetGroupTag() == tag; }

    static bool HasPermission(GroupRolePower power);
    /// Whether the player's rank is senior to that one.
    static bool CanAdministrateRole(int role);

    /// By role number.
    static Dictionary<int, int> GetRoleMemberCounts(const std::vector<Ref<PelloryGroupMember>>& members);

private:
    static int GetTypedRole(std::string_view roleType);
};

} // namespace Pellory
