#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/records/user.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/pellory_group_member.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

/// Lists the players who have asked to join the player's group.
class JoinRequestListPopulator final : public ViewWidgetPopulator {
public:
    void OnJoinRequestsUpdate(const std::vector<Ref<User>>& users);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void FetchRequests();
    void OnAccept(const Ref<User>& user);
    void OnReject(const Ref<User>& user);
    void RemoveRequest(const User& user);

    AwaitedList listStatus{*this, widgetData};
    std::vector<Ref<User>> joinRequests;
    /// Whether to request the group's state when the view disappears. Becomes true when the player has rejected a
    /// request to join, because the answer to that call doesn't contain the whole state.
    bool shouldPollGroupStatus = false;
};

std::optional<int> OwnGroupId() {
    return GroupStore::Instance().activeGroupId.Val();
}

} // namespace

void JoinRequestListPopulator::RuntimeInitialize() {
    AddCallback("on_accept", &JoinRequestListPopulator::OnAccept);
    AddCallback("on_reject", &JoinRequestListPopulator::OnReject);
    // Makes the home button close all dialogs.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
}

void JoinRequestListPopulator::StartRuntimePopulating() {
    FetchRequests();
}

void JoinRequestListPopulator::FetchRequests() {
    if (!OwnGroupId())
        return;
    const auto onRequests = [this](const Ref<UsersPacket>& packet) { OnJoinRequestsUpdate(packet->users); };
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &JoinRequestListPopulator::FetchRequests});
    GroupAPI::GetJoinRequests(*OwnGroupId(), {this, call.OnSuccess(onRequests)}, {this, call.OnFailure()},
                              /*retry=*/true);
}

void JoinRequestListPopulator::StopRuntimePopulating() {
    const bool shouldPoll = std::exchange(shouldPollGroupStatus, false);
    if (shouldPoll)
        GroupAPI::GetUserGroupStatus(/*success=*/{}, &RemoteClientUtility::LogFailure, /*retry=*/true);
}

void JoinRequestListPopulator::OnJoinRequestsUpdate(const std::vector<Ref<User>>& users) {
    joinRequests = users;
    const CellList cells;
    for (const Ref<User>& user : joinRequests) {
        cells.Add({{"data_identifier", user->userId},
                   {"username_text", user->username},
                   {"avatar", AvatarWidgetPopulator::PopulateWidgetData(user->avatarId, /*context=*/user)},
                   {"accept_params", ListRef{user}},
                   {"reject_params", ListRef{user}}});
    }
    widgetData["request_list"] = cells;
    listStatus.SetIsEmpty(cells.IsEmpty());
}

void JoinRequestListPopulator::OnAccept(const Ref<User>& user) {
    if (!OwnGroupId())
        return;
    const auto onAccepted = [this, user](const Ref<PelloryGroupMember>&) {
        // When there is a new member, the server sends the group's state by itself. This state is also up to date about
        // earlier rejections, so no poll is needed for them.
        shouldPollGroupStatus = false;
        RemoveRequest(*user);
    };
    GroupAPI::AcceptJoin(*OwnGroupId(), user->userId, {this, onAccepted}, GetPlayerFacingFailureCallback(),
                         /*retry=*/true);
}

void JoinRequestListPopulator::OnReject(const Ref<User>& user) {
    if (!OwnGroupId())
        return;
    const auto onRejected = [this, user](const Value&) {
        // The answer doesn't contain the group's whole state.
        shouldPollGroupStatus = true;
        RemoveRequest(*user);
    };
    GroupAPI::RejectJoin(*OwnGroupId(), user->userId, {this, onRejected}, GetPlayerFacingFailureCallback(),
                         /*retry=*/true);
}

void JoinRequestListPopulator::RemoveRequest(const User& user) {
    std::vector<Ref<User>> others = joinRequests;
    std::erase_if(others, [&](const Ref<User>& other) { return other->userId == user.userId; });
    OnJoinRequestsUpdate(others);
}

const Registration joinRequestListPopulator([](TypeRegistry& types) { types.Add<JoinRequestListPopulator>(); });

} // namespace Pellory
