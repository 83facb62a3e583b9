/*
 * Shows the members of one group under a title for each role, and lets the player inspect,
 * promote, remove or locate them. The group comes with the arguments, while the members come from
 * the arguments, a server call or, for the player's own group, `GroupStore`. New lists pass
 * through `SetMembers`, which sorts them and calls `Refill` to rebuild all cells from `members`. A
 * change of the player's role or a kick also ends in `Refill`.
 */
#include "game/groups/ui/group_member_list_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/cell_list.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_display_setting.h"
#include "game/groups/ui/group_role_info_populator.h"
#include "game/groups/ui/group_role_picker_populator.h"
#include "game/groups/ui/group_widget_data_factory.h"
#include "game/groups/ui/ui_group_service.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "game/realm/model/realm_service.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void GroupMemberListPopulator::Describe(Fields<GroupMemberListPopulator>& fields) {
    using Self = GroupMemberListPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &Self::settings)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("roleInfoView", &Self::roleInfoView)
        .Add("rolePickerView", &Self::rolePickerView);
}

void GroupMemberListPopulator::RuntimeInitialize() {
    using Self = GroupMemberListPopulator;
    // The mini profile takes a user, so the member is converted first, which needs the group as
    // well.
    AddCallback("on_avatar_clicked", [this](int /*avatarId*/, const Ref<PelloryGroupMember>& member) {
        ViewManager::Instance().PresentView(
            profileMiniView, ProfileMiniPopulator::BuildArgs(PelloryGroupMemberExtension::ToUser(*member, *group)));
    });
    AddCallback("on_change_role", &Self::OnChangeRole);
    AddCallback("on_kick", &Self::OnKick);
    AddCallback("on_locate", &Self::OnLocate);
    // Reads `group` and `members` at the time of the click, so the role view receives the current
    // list and not the one from the start.
    AddCallback("on_view_role", [this](const Ref<GroupRole>& role) {
        ViewManager::Instance().PresentView(roleInfoView, GroupRoleInfoPopulator::BuildArgs(group, role, members));
    });
}

void GroupMemberListPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, group, Optional(members));
    // The other methods dereference `group` without a check, so the view must not start without
    // it. `members` is optional and is fetched when empty.
    if (!group)
        throw ArgumentError("The members of which group?");
}

void GroupMemberListPopulator::StartRuntimePopulating() {
    if (members.empty())
        FetchMembers();
    // Sorts the members if this view has received them as an argument.
    SetMembers(members);
    // `groupMemberInfo` contains the members of the player's own group. `groupInfo` contains the player's role, which
    // determines what they can do with each member.
    CallNowAndOnChange(&GroupMemberListPopulator::OnMemberInfoUpdate, GroupStore::Instance().groupMemberInfo,
                       GroupStore::Instance().groupInfo);
}

void GroupMemberListPopulator::FetchMembers() {
    const auto onMembers = [this](const Ref<GroupMembersPacket>& packet) { SetMembers(packet->groupMembers); };
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &GroupMemberListPopulator::FetchMembers});
    GroupAPI::GetMembers(group->id, {this, call.OnSuccess(onMembers)}, {this, call.OnFailure()},
                         /*retry=*/true);
}

void GroupMemberListPopulator::OnMemberInfoUpdate() {
    const Ref<GroupMemberInfo> info = GroupStore::Instance().groupMemberInfo.Val();
    // The store's list describes the player's own group, so it must not replace the members of
    // another group. Those cells are still rebuilt, because they can depend on the player's role.
    if (info && GroupService::IsMyGroup(group->id))
        SetMembers(info->members);
    else
        Refill();
}

// Takes the list by value because `StartRuntimePopulating` passes `members` itself. The move then
// reads from a separate copy.
void GroupMemberListPopulator::SetMembers(std::vector<Ref<PelloryGroupMember>> newMembers) {
    members = std::move(newMembers);
    Sort(members, [](const auto& a, const auto& b) { return PelloryGroupMemberExtension::Compare(*a, *b); });
    Refill();
}

void GroupMemberListPopulator::Refill() {
    std::vector<Ref<GroupRole>> roles = GroupService::GetMemberRoles();
    SortBy(roles, [](const Ref<GroupRole>& role) { return role->role; });
    Dictionary<int, int> counts = GroupService::GetRoleMemberCounts(members);

    const CellList cells;
    // Scans all members once per role, which keeps their sorted order within each role. With roles
    // 1 and 2 and members A (2), B (1) and C (2), the cells are title 1, B, title 2, A, C. A role
    // without members gets its title and an "empty" cell.
    for (const Ref<GroupRole>& role : roles) {
        const int roleNumber = role->role;
        const int count = counts.Get(roleNumber);
        // The prefix keeps identifiers distinct within the one list: role 3 gives "role_title:3"
        // and user 3 gives "member:3".
        const DictionaryRef title{{"data_identifier", Format("role_title:{0}", roleNumber)},
                                  {"view_role_params", ListRef{role}}};
        GroupWidgetDataFactory::PopulateGroupRole(title, *group, *role, count);
        cells.Add("role_title", title);
        if (count == 0)
            cells.Add("empty");
        for (const Ref<PelloryGroupMember>& member : members) {
            if (member->role != roleNumber)
                continue;
            const DictionaryRef cell{{"data_identifier", Format("member:{0}", member->userId)}};
            GroupWidgetDataFactory::PopulateGroupMember(cell, member);
            cells.Add("member", cell);
        }
    }
    widgetData["member_list"] = cells;
    // Checks `members` and not `cells`, because `cells` always contains the titles of the roles.
    listStatus.SetIsEmpty(members.empty());
}

void GroupMemberListPopulator::OnChangeRole(const Ref<PelloryGroupMember>& member) {
    // Roles can be changed just in the player's own group, so for a member of another group the
    // tap does nothing.
    if (GroupService::IsMyGroup(member->groupId))
        ViewManager::Instance().PresentView(rolePickerView, GroupRolePickerPopulator::BuildArgs(member));
}

void GroupMemberListPopulator::OnKick(const Ref<PelloryGroupMember>& member) {
    // Removes the member from the local list by id, so the cell disappears without another fetch.
    const auto onKicked = [this, id = member->userId] {
        std::erase_if(members, [id](const Ref<PelloryGroupMember>& other) { return other->userId == id; });
        Refill();
        SetDirty();
    };
    UIGroupService::Kick(member, *settings, {this, onKicked});
}

void GroupMemberListPopulator::OnLocate(const Ref<PelloryGroupMember>& member) {
    const std::optional<RealmCoordinate> home = PelloryGroupMemberExtension::GetRealmCoordinate(*member);
    // Without a known location the dialogs stay open and the map doesn't move.
    if (!home)
        return;
    RealmService::GoToRealmLocation(home->x, home->y);
    // Closes the dialogs and menus that cover the city.
    const std::string overlayLayer = PelloryViewConstants::LayerOverlay();
    // Two calls are needed: the first covers the layers above the overlay layer, the second the
    // overlay layer itself.
    ViewManager::Instance().DismissAllViewsAboveLayer(overlayLayer);
    ViewManager::Instance().DismissAllViewsInLayer(overlayLayer);
}

const Registration groupMemberListPopulator([](TypeRegistry& types) { types.Add<GroupMemberListPopulator>(); });

} // namespace Pellory
