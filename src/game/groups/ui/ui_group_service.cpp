#include "game/groups/ui/ui_group_service.h"

#include "game/common/player_facing_errors.h"
#include "game/common/records/unfolding.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_display_setting.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

void SendJoinRequest(const Ref<Group>& group, const Ref<GroupDisplaySetting>& settings, const Callback<>& onSuccess,
                     const RemoteFailureCallback<>& onRefused = {}) {
    const auto onRequested = [=](const Value&) {
        // Some groups accept players automatically.
        const bool isMember = GroupStore::Instance().activeGroupId.Val() == group->id;
        if (!isMember)
            PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::Generic, Format(settings->requestSuccessMessageFormat, group->name));
        onSuccess.InvokeIfSet();
    };
    GroupAPI::RequestJoin(group->id, onRequested, GetPlayerFacingFailureCallback(onRefused), /*retry=*/true);
}

} // namespace

// The steps for a member of another group stand in reverse order: the player confirms, the client checks the new group,
// and only then leaves the old one and asks to join. Leaving first would be wrong, because it disbands a group with a
// single member, so the player could not return.
void UIGroupService::RequestJoin(const Ref<Group>& group, const Ref<GroupDisplaySetting>& settings,
                                 const Callback<>& onSuccess) {
    if (UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::GROUP))
        return;
    const GroupStore& store = GroupStore::Instance();
    if (!store.activeGroupId.Val())
        return SendJoinRequest(group, settings, onSuccess);

    const auto leaveAndJoin = [=](const Ref<Group>& latestGroup) {
        if (!latestGroup->allowJoin || GroupExtension::IsFull(*latestGroup))
            return PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::Generic,
                Format(LocalizedString("The Crew {0} isn't taking new members right now."), latestGroup->name));
        // Reads the id of the player's group only now, because the player may have been removed from it since the
        // confirmation was opened.
        const std::optional<int> formerGroupId = GroupStore::Instance().activeGroupId.Val();
        if (!formerGroupId)
            return SendJoinRequest(group, settings, onSuccess);
        if (formerGroupId == group->id)
            return;
        const auto rejoinFormerGroup = [formerGroupId](const Value& data, const std::string&) {
            // After any other failure, the new group may still have received the request.
            if (RemoteClientUtility::IsRefusal(data))
                GroupAPI::RequestJoin(*formerGroupId, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
        };
        GroupAPI::LeaveGroup(
            *formerGroupId, [=](const Value&) { SendJoinRequest(group, settings, onSuccess, rejoinFormerGroup); },
            GetPlayerFacingFailureCallback(), /*retry=*/true);
    };
    const auto checkNewGroupFirst = [=] {
        GroupAPI::GetGroup(group->id, leaveAndJoin, GetPlayerFacingFailureCallback(), /*retry=*/true);
    };
    std::string message =
        Format(settings->requestAlreadyInGroupMessageFormat, store.groupInfo.Val()->groupName, group->name);
    if (GroupService::IsGroupOwner()) {
        const bool mayBeAlone = !store.group.Val() || store.group.Val()->memberCount == 1;
        message += Format("\n\n{0}", mayBeAlone ? settings->disbandConfirmMessage : settings->ownerLeaveConfirmMessage);
    }
    ConfirmationPopupController::Instance().Show(settings->requestAlreadyInGroupTitle, message, checkNewGroupFirst,
                                                 LocalizedString("Switch Crew"), LocalizedString("Later"),
                                                 {.isDestructive = true});
}

void UIGroupService::Kick(const Ref<PelloryGroupMember>& member, const GroupDisplaySetting& settings,
                          const Callback<>& onSuccess) {
    const auto kick = [=] {
        if (!GroupService::IsMyGroup(member->groupId))
            return;
        GroupAPI::DropMember(
            member->groupId, member->userId, [=](const Value&) { onSuccess.InvokeIfSet(); },
            GetPlayerFacingFailureCallback(), /*retry=*/true);
    };
    ConfirmationPopupController::Instance().Show(
        settings.kickConfirmTitle, Format(settings.kickConfirmMessageFormat, member->username), kick,
        LocalizedString("OK"), LocalizedString("Cancel"), {.isDestructive = true});
}

} // namespace Pellory
