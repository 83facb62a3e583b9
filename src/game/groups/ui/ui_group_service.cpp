#include "game/groups/ui/ui_group_service.h"

#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_display_setting.h"

namespace Pellory {
namespace {

void Join(const Ref<Group>& group, const Ref<GroupDisplaySetting>& settings, const Callback<>& onSuccess) {
    const auto onJoined = [=](const Value&) {
        if (GroupStore::Instance().activeGroupId.Val() != group->id)
            PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::Generic, Format(settings->requestSuccessMessageFormat, group->name));
        onSuccess.InvokeIfSet();
    };
    // That also leaves the player's group, unless it is refused.
    GroupAPI::RequestJoin(group->id, onJoined, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

} // namespace

void UIGroupService::RequestJoin(const Ref<Group>& group, const Ref<GroupDisplaySetting>& settings,
                                 const Callback<>& onSuccess) {
    const GroupStore& store = GroupStore::Instance();
    const auto join = [=] { Join(group, settings, onSuccess); };
    if (!store.activeGroupId.Val())
        return join();

    // The card of the player's group may still be on its way.
    std::string message =
        Format(settings->requestAlreadyInGroupMessageFormat, store.groupInfo.Val()->groupName, group->name);
    if (GroupService::IsGroupOwner()) {
        const bool isAlone = !store.group.Val() || store.group.Val()->memberCount == 1;
        message += Format("\n\n{0}", isAlone ? settings->disbandConfirmMessage : settings->ownerLeaveConfirmMessage);
    }
    ConfirmationPopupController::Instance().Show(settings->requestAlreadyInGroupTitle, message, join,
                                                 LocalizedString("Switch Crew"), LocalizedString("Later"),
                                                 {.isLoss = true});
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
    ConfirmationPopupController::Instance().Show(settings.kickConfirmTitle,
                                                 Format(settings.kickConfirmMessageFormat, member->username), kick,
                                                 LocalizedString("OK"), LocalizedString("Cancel"), {.isLoss = true});
}

} // namespace Pellory
