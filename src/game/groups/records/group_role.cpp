/*
 * Describes the serialized form of group roles and of the permissions that they refer to by id.
 */
#include "game/groups/records/group_role.h"

#include "runtime/fields.h"

namespace Pellory {

void GroupPermission::Describe(Fields<GroupPermission>& fields) {
    fields.Add("permission_id", &GroupPermission::permissionId)
        .Add("name", &GroupPermission::name)
        .Add("description", &GroupPermission::description)
        .Add("active", &GroupPermission::active);
}

// `role_type` is read as a plain string, which `GroupRoleExtension` compares with the constants of
// `GroupRole`. A role of another type is therefore neither owner, starting nor pending.
void GroupRole::Describe(Fields<GroupRole>& fields) {
    fields.Add("role", &GroupRole::role)
        .Add("role_type", &GroupRole::roleType)
        .Add("default_cap", &GroupRole::defaultCap)
        .Add("max_cap", &GroupRole::maxCap)
        .Add("sort_order", &GroupRole::sortOrder)
        .Add("name", &GroupRole::name)
        .Add("description", &GroupRole::description)
        .Add("style", &GroupRole::style)
        .Add("permission_ids", &GroupRole::permissionIds)
        .Add("active", &GroupRole::active);
}

} // namespace Pellory
