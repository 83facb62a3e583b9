/*
 * Shows one group member with a row for each member role, and carries out the player's choice.
 * Store changes go through `OnMemberInfoUpdate`, which refreshes the member and the list, and then
 * `Refill`, which counts the members per role before it builds the rows. `CanChangeToRole` decides
 * both whether a row is enabled and whether a click on it is obeyed. From there a normal role goes
 * to `SetRole`, which updates this view in place, while ownership goes to `MakeOwner`, which asks
 * first and closes the view after success.
 */
#include "game/groups/ui/group_role_picker_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_display_setting.h"
#include "game/groups/ui/group_role_info_populator.h"
#include "game/groups/ui/group_widget_data_factory.h"
#include "game/groups/ui/ui_group_service.h"
#include "net/remote_client_utility.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

void AnnounceNewRole(const GroupDisplaySetting& settings, const PelloryGroupMember& member, const GroupRole& role) {
    PelloryToastManager::Instance().ShowToastToPlayer(
        ToastType::Generic, Format(settings.changeRoleSuccessMessageFormat, member.username, role.name));
}

/// Requests the current state of the group, because the server may not push the change. The list of members behind this
/// view then shows the change.
void PollGroupStatus() {
    // A failure is only logged and not shown to the player, because the change itself has already
    // succeeded by then.
    GroupAPI::GetUserGroupStatus(/*success=*/{}, &RemoteClientUtility::LogFailure, /*retry=*/true);
}

} // namespace

void GroupRolePickerPopulator::Describe(Fields<GroupRolePickerPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &GroupRolePickerPopulator::settings)
        .Add("roleInfoView", &GroupRolePickerPopulator::roleInfoView);
}

void GroupRolePickerPopulator::RuntimeInitialize() {
    using Self = GroupRolePickerPopulator;
    AddCallback("on_change_role", &Self::OnChangeRole);
    AddCallback("on_kick", [this] {
        const auto onKicked = [this] {
            PollGroupStatus();
            DismissView();
        };
        UIGroupService::Kick(groupMember, *settings, {this, onKicked});
    });
    AddCallback("on_view_role", &Self::OnViewRole);
    // Makes the home button close all dialogs.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
}

// Throws for a member outside the player's group or with a role the player can't administrate.
// This runs only at setup, so later steps check the group again, as the player may leave it while
// the view is open.
void GroupRolePickerPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, groupMember);
    if (!groupMember || !GroupService::IsMyGroup(groupMember->groupId))
        throw ArgumentError("Cannot change role of someone in a different group");
    if (!GroupService::CanAdministrateRole(groupMember->role))
        throw ArgumentError("Cannot change role of higher-ranked group member");
}

void GroupRolePickerPopulator::StartRuntimePopulating() {
    // `groupInfo` is watched too, since the player's own role affects which rows are enabled.
    CallNowAndOnChange(&GroupRolePickerPopulator::OnMemberInfoUpdate, GroupStore::Instance().group,
                       GroupStore::Instance().groupMemberInfo, GroupStore::Instance().groupInfo);
}

void GroupRolePickerPopulator::OnMemberInfoUpdate() {
    const Ref<GroupMemberInfo> info = GroupStore::Instance().groupMemberInfo.Val();
    if (info && GroupService::IsMyGroup(groupMember->groupId)) {
        members = info->members;
        // Finds the member again by user id, because the store's list may hold a newer record with
        // another role. If the list no longer contains them, the last known record stays.
        for (const Ref<PelloryGroupMember>& member : members) {
            if (member->userId == groupMember->userId)
                groupMember = member;
        }
    }
    Refill();
}

void GroupRolePickerPopulator::Refill() {
    // Must come first, because `CanChangeToRole` reads these counts for each row below.
    roleMemberCounts = GroupService::GetRoleMemberCounts(members);
    const CellList cells;
    GroupWidgetDataFactory::PopulateGroupMember(cells.Add("member", {{"data_identifier", "member"}}), groupMember);
    const Ref<Group> ownGroup = GroupStore::Instance().group.Val();
    for (const Ref<GroupRole>& role : GroupService::GetMemberRoles()) {
        const DictionaryRef cell = cells.Add("role", {{"data_identifier", Format("role:{0}", role->role)},
                                                      {"can_change_role", CanChangeToRole(*role)},
                                                      {"change_role_params", ListRef{role}},
                                                      {"view_role_params", ListRef{role}}});
        // `PopulateGroupRole` takes a reference, so an empty `Group` stands in when the player has
        // none.
        GroupWidgetDataFactory::PopulateGroupRole(cell, ownGroup ? *ownGroup : Group(), *role,
                                                  roleMemberCounts.Get(role->role));
    }
    widgetData["role_list"] = cells;
}

bool GroupRolePickerPopulator::CanChangeToRole(const GroupRole& role) const {
    const int roleNumber = role.role;
    const Ref<Group> ownGroup = GroupStore::Instance().group.Val();
    if (!ownGroup || !GroupService::IsMyGroup(groupMember->groupId) || roleNumber == groupMember->role)
        return false;
    // The owner can make another member the owner.
    if (GroupRoleExtension::IsOwner(role) && GroupService::IsGroupOwner())
        return true;
    // An owner handing over ownership has already returned, so neither this check nor the limit
    // applies to that.
    if (!GroupService::CanAdministrateRole(roleNumber))
        return false;
    // There must be room before the change: with a limit of 5, a count of 4 passes and 5 doesn't.
    // Without a limit, the count doesn't matter.
    const std::optional<int> limit = GroupExtension::GetRoleLimit(*ownGroup, role);
    return !limit || roleMemberCounts.Get(roleNumber) < *limit;
}

void GroupRolePickerPopulator::OnChangeRole(const Ref<GroupRole>& role) {
    // Checks again, because the group, the player's role or the counts may have changed since the
    // row was built.
    if (!CanChangeToRole(*role))
        return;
    if (GroupRoleExtension::IsOwner(*role))
        MakeOwner(role);
    else
        SetRole(role);
}

void GroupRolePickerPopulator::SetRole(const Ref<GroupRole>& role) {
    const auto onChanged = [this, role](const Ref<PelloryGroupMember>& updated) {
        PollGroupStatus();
        // Replaces the member in this view's own list, because the list in `GroupStore` may not have changed yet.
        for (Ref<PelloryGroupMember>& member : members) {
            if (member->userId == updated->userId)
                member = updated;
        }
        // Must precede `Refill`, which shows this record and disables the row of the member's
        // current role.
        groupMember = updated;
        Refill();
        SetDirty();
        AnnounceNewRole(*settings, *updated, *role);
    };
    GroupAPI::SetMemberRole(groupMember->groupId, groupMember->userId, role->role, {this, onChanged},
                            GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void GroupRolePickerPopulator::MakeOwner(const Ref<GroupRole>& role) {
    // Captures copies and the view's hash instead of `this`, so the callback doesn't need the
    // populator to exist when the answer arrives.
    const auto onChanged = [view = GetViewController()->viewHash, settings = settings, member = groupMember,
                            role](const Value&) {
        PollGroupStatus();
        ViewManager::Instance().DismissView(view);
        AnnounceNewRole(*settings, *member, *role);
    };
    const auto makeOwner = [member = groupMember, onChanged] {
        // The player may have left the group while the popup was open. In that case nothing is
        // sent.
        if (GroupService::IsMyGroup(member->groupId))
            GroupAPI::ChangeGroupOwner(member->groupId, member->userId, onChanged, GetPlayerFacingFailureCallback(),
                                       /*retry=*/true);
    };
    ConfirmationPopupController::Instance().Show(settings->changeOwnerTitle, settings->changeOwnerMessage, makeOwner,
                                                 LocalizedString("OK"), LocalizedString("Cancel"),
                                                 {.isDestructive = true});
}

// Passes on this view's members, so the role view can count them even before the store has a list.
void GroupRolePickerPopulator::OnViewRole(const Ref<GroupRole>& role) {
    if (const Ref<Group> ownGroup = GroupStore::Instance().group.Val())
        ViewManager::Instance().PresentView(roleInfoView, GroupRoleInfoPopulator::BuildArgs(ownGroup, role, members));
}

const Registration groupRolePickerPopulator([](TypeRegistry& types) { types.Add<GroupRolePickerPopulator>(); });

} // namespace Pellory
