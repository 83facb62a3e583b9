#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/unfolding.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/ui/create_edit_group_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The menu on the screen that shows a group. The view's argument is the id of the group.
class GroupInfoMenuChildPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GroupInfoMenuChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void ReplaceWith(const ViewLayerPair& view, const ListRef& args = {});
    void OnLeave();

    Ref<GroupDisplaySetting> settings;
    ViewLayerPair editView;
    ViewLayerPair groupInviteView;
    ViewLayerPair joinRequestView;
    ViewLayerPair groupListView;
    int groupId = 0;
};

/// Returns the player's own group. Returns null if they have none, or if the client has not received it yet.
Ref<Group> OwnGroup() {
    return GroupStore::Instance().group.Val();
}

} // namespace

void GroupInfoMenuChildPopulator::Describe(Fields<GroupInfoMenuChildPopulator>& fields) {
    using Self = GroupInfoMenuChildPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &Self::settings)
        .Add("editView", &Self::editView)
        .Add("groupInviteView", &Self::groupInviteView)
        .Add("joinRequestView", &Self::joinRequestView)
        .Add("groupListView", &Self::groupListView);
}

void GroupInfoMenuChildPopulator::RuntimeInitialize() {
    AddCallback("on_browse", [this] {
        // If crews are still locked, a view tells the player so.
        const bool isLocked = UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::GROUP);
        if (!isLocked)
            ReplaceWith(groupListView);
    });
    AddCallback("on_edit", [this] { ReplaceWith(editView, CreateEditGroupPopulator::BuildEditArgs(groupId)); });
    AddCallback("on_invite", [this] { ReplaceWith(groupInviteView); });
    AddCallback("on_view_join_requests", [this] { ReplaceWith(joinRequestView); });
    AddCallback("on_leave", &GroupInfoMenuChildPopulator::OnLeave);
}

void GroupInfoMenuChildPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, groupId);
}

void GroupInfoMenuChildPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&GroupInfoMenuChildPopulator::Refill, GroupStore::Instance().groupInfo,
                       GroupStore::Instance().group);
}

void GroupInfoMenuChildPopulator::Refill() {
    const bool isMine = GroupService::IsMyGroup(groupId);
    const bool mayEditDescription = isMine && GroupService::HasPermission(GroupRolePower::EDIT_NOTICE);
    const bool mayAdmit = isMine && GroupService::HasPermission(GroupRolePower::ACCEPT_JOIN);
    widgetData["can_browse"] = true;
    // The view for editing also has the switch for automatic joining.
    widgetData["can_edit"] = mayEditDescription || mayAdmit;
    widgetData["can_invite"] = mayAdmit;
    widgetData["can_view_join_requests"] = mayAdmit && OwnGroup() && !OwnGroup()->autoAcceptJoin;
    // The owner can't leave until the client has received the group with its number of members. If the owner is the
    // only member, leaving disbands the group, and the player must confirm this.
    widgetData["can_leave"] = isMine && (OwnGroup() || !GroupService::IsGroupOwner());
}

void GroupInfoMenuChildPopulator::ReplaceWith(const ViewLayerPair& view, const ListRef& args) {
    DismissView();
    ViewPresentorUtility::PresentViewInFront(view, args);
}

void GroupInfoMenuChildPopulator::OnLeave() {
    const auto onLeft = [layer = CurrentLayer(), listView = groupListView](const Value&) {
        ViewManager::Instance().DismissAllViewsInLayer(layer);
        ViewManager::Instance().PresentView(listView);
    };
    const auto confirm = [&](const LocalizedString& title, const LocalizedString& message, auto leaveCall) {
        const auto onConfirm = [id = groupId, leaveCall, onLeft] {
            if (GroupService::IsMyGroup(id))
                leaveCall(id, onLeft, GetPlayerFacingFailureCallback(), /*retry=*/true);
        };
        ConfirmationPopupController::Instance().Show(title, message, onConfirm, LocalizedString("OK"),
                                                     LocalizedString("Cancel"), {.isDestructive = true});
    };
    if (!GroupService::IsGroupOwner())
        confirm(settings->leaveConfirmTitle, settings->leaveConfirmMessage, &GroupAPI::LeaveGroup);
    else if (OwnGroup() && OwnGroup()->memberCount == 1)
        confirm(settings->disbandConfirmTitle, settings->disbandConfirmMessage, &GroupAPI::DeleteGroup);
    else
        confirm(settings->ownerLeaveConfirmTitle, settings->ownerLeaveConfirmMessage, &GroupAPI::LeaveGroup);
}

const Registration groupInfoMenuChildPopulator([](TypeRegistry& types) { types.Add<GroupInfoMenuChildPopulator>(); });

} // namespace Pellory
