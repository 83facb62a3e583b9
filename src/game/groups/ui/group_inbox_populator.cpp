/*
 * Shows the player's invitations and lets them accept or reject each one. Opening the view
 * requests the list, the answer is stored in `groupInvites`, and `Refill` builds the cells from
 * it. Each cell carries the arguments for the two answers. A rejection or a failed answer requests
 * the list again, so the cells change only when a new list arrives, while accepting leads to the
 * view of the group.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/stores/time_sync_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_invitation.h"
#include "game/groups/ui/group_info_populator.h"
#include "net/remote_callbacks.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lists the invitations that the player has received from groups.
class GroupInboxPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GroupInboxPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchInvites();
    void Refill();
    void OnAccept(const Ref<Group>& group, int inviteId);
    void OnReject(const Ref<Group>& group, int inviteId);
    /// Returns a failure callback that tells the player why the call has failed. It also requests the list again,
    /// because the invitation may have expired.
    RemoteFailureCallback<> ExplainAndReload();

    ViewLayerPair groupInfoView;
    // Uses `widgetData` of the base class, which is constructed before the members of this class.
    AwaitedList listStatus{*this, widgetData};
    // The invitations from the latest answer, including those that `Refill` leaves out.
    std::vector<Ref<ReceivedGroupInvitation>> groupInvites;
};

} // namespace

void GroupInboxPopulator::Describe(Fields<GroupInboxPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("groupInfoView", &GroupInboxPopulator::groupInfoView);
}

void GroupInboxPopulator::RuntimeInitialize() {
    using Self = GroupInboxPopulator;
    // Both methods take the group and then the id of the invitation. `invite_params` in `Refill`
    // must keep this order.
    AddCallback("on_accept", &Self::OnAccept);
    AddCallback("on_reject", &Self::OnReject);
    AddCallback("on_view", [this](const Ref<Group>& group) {
        ViewManager::Instance().PresentView(groupInfoView, GroupInfoPopulator::BuildArgs(group->id, group));
    });
    // Makes the home button close all dialogs.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
}

void GroupInboxPopulator::StartRuntimePopulating() {
    FetchInvites();
}

void GroupInboxPopulator::FetchInvites() {
    const auto onInvites = [this](const Ref<UserGroupInvitePacket>& packet) {
        groupInvites = packet->groupInvites;
        Refill();
    };
    // If no answer arrives, `retry` repeats the call a few times. If the call fails after all, `repeatAfterFailure` may
    // run some time later, and runs when the player taps "Retry".
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &GroupInboxPopulator::FetchInvites});
    // Both outcomes go through `call`, so that `listStatus` learns how the request ended. A
    // failure leaves `groupInvites` and the cells as they were.
    GroupAPI::GetInvitesForUser({this, call.OnSuccess(onInvites)}, {this, call.OnFailure()},
                                /*retry=*/true);
}

void GroupInboxPopulator::Refill() {
    // Starts from a new list each time, so invitations that are gone from the latest answer
    // disappear.
    const CellList cells;
    for (const Ref<ReceivedGroupInvitation>& invite : groupInvites) {
        // Without a group there is nothing to show or to join, so the invitation gets no cell.
        if (!invite->group)
            continue;
        const Group& group = *invite->group;
        // For a group without a limit, `member_limit_text` is 0, and only `has_member_limit` tells
        // this apart from a real limit. The time left is worked out once per refill, from the
        // synchronized time.
        cells.Add({{"data_identifier", group.id},
                   {"group_name_text", group.name},
                   {"group_tag_text", group.tag},
                   {"member_count_text", group.memberCount},
                   {"member_limit_text", group.memberLimit.value_or(0)},
                   {"has_member_limit", group.memberLimit.has_value()},
                   {"is_full", GroupExtension::IsFull(group)},
                   {"expire_time", LocalizationUtility::FormatFullTimeSpan(
                                       TimeSyncStore::Instance().TimeRemained(double(invite->expireDate)))},
                   {"inviter_name_text", invite->fromUsername},
                   {"invite_params", ListRef{invite->group, invite->inviteId}}});
    }
    widgetData["inbox_list"] = cells;
    // Emptiness is judged by the cells, not by `groupInvites`. If the only invitation has no
    // group, one invitation is stored, but the view must count as empty.
    widgetData["has_invites"] = !cells.IsEmpty();
    listStatus.SetIsEmpty(cells.IsEmpty());
}

void GroupInboxPopulator::OnAccept(const Ref<Group>& group, int inviteId) {
    // Captures copies of the id and the view instead of `this`, so the group can still be opened
    // if this populator is gone when the answer arrives.
    const auto onAccepted = [id = group->id, view = groupInfoView](const Value&) {
        ViewManager::Instance().PresentView(view, GroupInfoPopulator::BuildArgs(id));
    };
    GroupAPI::AcceptInvite(group->id, inviteId, onAccepted, ExplainAndReload(), /*retry=*/true);
}

void GroupInboxPopulator::OnReject(const Ref<Group>& group, int inviteId) {
    // Requests the list again instead of removing the cell here, so that the view shows what the
    // server has after the rejection.
    GroupAPI::RejectInvite(group->id, inviteId, {this, [this](const Value&) { FetchInvites(); }}, ExplainAndReload(),
                           /*retry=*/true);
}

RemoteFailureCallback<> GroupInboxPopulator::ExplainAndReload() {
    // The inner callback ignores the error, because the function around it deals with the message.
    // It only has to reload.
    return GetPlayerFacingFailureCallback({this, [this](const Value&, const std::string&) { FetchInvites(); }});
}

const Registration groupInboxPopulator([](TypeRegistry& types) { types.Add<GroupInboxPopulator>(); });

} // namespace Pellory
