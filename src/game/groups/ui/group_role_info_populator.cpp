/*
 * Shows one role of a group as a list with a cell for the role, followed by a cell for each of its
 * active permissions. `RuntimeSetup` stores the arguments, and `StartRuntimePopulating` fills the
 * list, which is rebuilt after changes in the store. For another group the members are also loaded
 * from the server, and the list is rebuilt when they arrive.
 */
#include "game/groups/ui/group_role_info_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/cell_list.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_widget_data_factory.h"

namespace Pellory {

// The members may be left out, but a missing group or role throws, because `Refill` dereferences
// both without a check.
void GroupRoleInfoPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, group, groupRole, Optional(groupMembers));
    if (!group || !groupRole)
        throw ArgumentError("Which rank of which group?");
}

void GroupRoleInfoPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&GroupRoleInfoPopulator::Refill, GroupStore::Instance().group,
                       GroupStore::Instance().groupMemberInfo);
    // Another group's members aren't taken from `GroupStore`, so they are requested even if the
    // caller passed some. The passed ones are shown until the answer comes.
    if (!GroupService::IsMyGroup(group->id))
        LoadMembers();
}

void GroupRoleInfoPopulator::LoadMembers() {
    const auto onMembers = [this](const Ref<GroupMembersPacket>& packet) {
        groupMembers = packet->groupMembers;
        Refill();
        SetDirty();
    };
    // If the call fails in spite of its own retries, `RetryLater` repeats it later, unless the group doesn't exist.
    GroupAPI::GetMembers(group->id, {this, onMembers},
                         /*failure=*/RetryLater({this, &GroupRoleInfoPopulator::LoadMembers}),
                         /*retry=*/true);
}

void GroupRoleInfoPopulator::Refill() {
    const GroupStore& store = GroupStore::Instance();
    // For the player's own group, the store's data replaces the arguments, but each part only once
    // it is there. Until then the passed group or members remain in use.
    if (GroupService::IsMyGroup(group->id)) {
        if (store.group.Val())
            group = store.group.Val();
        if (store.groupMemberInfo.Val())
            groupMembers = store.groupMemberInfo.Val()->members;
    }

    const CellList cells;
    const int roleNumber = groupRole->role;
    const int memberCount = GroupService::GetRoleMemberCounts(groupMembers).Get(roleNumber);
    const DictionaryRef roleCell = cells.Add("role", {{"data_identifier", "role"}});
    GroupWidgetDataFactory::PopulateGroupRole(roleCell, *group, *groupRole, memberCount);
    for (const GroupRolePower permissionId : groupRole->permissionIds) {
        const Ref<GroupPermission> permission =
            TechTreeStore::Tables().groupPermissions[static_cast<int>(permissionId)];
        if (IsActiveRow(permission))
            cells.Add("permission", {{"data_identifier", Format("permission:{0}", EnumName(permissionId))},
                                     {"name_text", permission->name},
                                     {"description_text", permission->description}});
    }
    widgetData["grid_list"] = cells;
}

const Registration groupRoleInfoPopulator([](TypeRegistry& types) { types.Add<GroupRoleInfoPopulator>(); });

} // namespace Pellory
