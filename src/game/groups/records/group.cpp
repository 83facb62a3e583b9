/*
 * Describes the serialized form of groups, memberships and group positions, and answers questions
 * about roles. `GetGroupRole` takes a role's number to its definition in the game's tables.
 * `GetRoleLimit` then combines that definition with the group's own settings.
 */
#include "game/groups/records/group.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/groups/records/group_role.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

// The exact type check makes the cast valid and keeps the comparison symmetric. Equality must stay
// based on `id` alone, as `GetHashCode` is.
bool Group::Equals(const Object& other) const {
    return typeid(other) == typeid(*this) && id == static_cast<const Group&>(other).id;
}

void Group::Describe(Fields<Group>& fields) {
    fields.Add("id", &Group::id)
        .Add("owner_id", &Group::ownerId)
        .Add("group_avatar_id", &Group::groupAvatarId)
        .Add("name", &Group::name)
        .Add("tag", &Group::tag)
        .Add("description", &Group::description)
        .Add("member_limit", &Group::memberLimit)
        .Add("language", &Group::language)
        .Add("allow_join", &Group::allowJoin)
        .Add("auto_accept_join", &Group::autoAcceptJoin)
        .Add("member_count", &Group::memberCount)
        .Add("role_limit", &Group::roleLimit);
}

Ref<GroupRole> GroupExtension::GetGroupRole(int role) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->groupRoles[role] : nullptr;
}

// The group's own limit replaces `defaultCap`, and `maxCap` bounds either. With a `maxCap` of 20,
// an own limit of 30 gives 20 and one of 10 gives 10. An own limit of 0 counts too, because the
// pointer is tested and not the number.
std::optional<int> GroupExtension::GetRoleLimit(const Group& group, const GroupRole& role) {
    const int* ownLimit = group.roleLimit.Find(role.role);
    const std::optional<int> limit = ownLimit ? *ownLimit : role.defaultCap;
    if (limit && role.maxCap)
        return std::min(*limit, *role.maxCap);
    // At most one of the two limits is set here. If neither is, the result is null.
    return limit ? limit : role.maxCap;
}

void UserGroupInfo::Describe(Fields<UserGroupInfo>& fields) {
    fields.Add("group_id", &UserGroupInfo::groupId)
        .Add("group_name", &UserGroupInfo::groupName)
        .Add("group_tag", &UserGroupInfo::groupTag)
        .Add("group_avatar_id", &UserGroupInfo::groupAvatarId)
        .Add("role", &UserGroupInfo::role)
        .Add("title", &UserGroupInfo::title);
}

void GroupCoordinate::Describe(Fields<GroupCoordinate>& fields) {
    fields.Add("group_id", &GroupCoordinate::groupId)
        .Add("world_id", &GroupCoordinate::worldId)
        .Add("x", &GroupCoordinate::x)
        .Add("y", &GroupCoordinate::y);
}

} // namespace Pellory
