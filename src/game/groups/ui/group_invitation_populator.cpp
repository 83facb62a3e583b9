/*
 * Fills a dialog with two tabs, one that lists and withdraws sent group invitations and one that
 * finds players and invites them. Each tab gets its own dictionary when the view starts, and later
 * updates write new cells into that same dictionary. An `AwaitedList` for each tab is told whether
 * its list is empty, and the one for invitations also tracks the server call. Loading, cancelling
 * and sending read the active group id from `GroupStore` at the moment of the action, so a player
 * without a group sends no such request.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/player_search.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/user_widget_data_factory.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/core/records/other_user.h"
#include "game/core/stores/time_sync_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_invitation.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lists the invitations that the player's group has sent, and lets the player search for others to invite.
class GroupInvitationPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<GroupInvitationPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void OnTabChanged(int selectedIndex) override;

private:
    // The values are tab indices, so their order must match the order of `tabs` in
    // `StartRuntimePopulating`: `INVITES` is 0 and `SEARCH` is 1.
    enum GroupInvitationTabs { INVITES, SEARCH };

    void LoadSentInvitations();
    void OnCancelInvite(const Ref<User>& user);

    void OnUsernameChanged(const std::string& name);
    void OnUsernameEndEdit(const std::string& name);
    void OnUsernameClear();
    void ShowFoundPlayers();

    void OnSendGroupInvite(const Ref<User>& user);
    void OnViewProfile(int avatarId, const Ref<User>& user);

    ViewLayerPair profileMiniView;
    LocalizedString groupInviteSentSuccessMessage = "Your invitation has been sent!";
    LocalizedString groupInviteUnavailableMessage = "Join or create a Crew before you invite somebody.";

    // Members are initialised in the order of their declaration. Both dictionaries must therefore
    // stay above the lists that are built with them, and `playerListStatus` above `search`.
    const DictionaryRef sentInvitationContents;
    const DictionaryRef searchContents{{"current_username", ""}};
    AwaitedList sentInvitationListStatus{*this, sentInvitationContents};
    AwaitedList playerListStatus{*this, searchContents};
    PlayerSearch search{playerListStatus, {this, &GroupInvitationPopulator::ShowFoundPlayers}};
    int currentTabIndex = INVITES;
};

// Requires `toUser` to be set, because it is dereferenced at once. `LoadSentInvitations` skips the
// invitations without it.
DictionaryRef BuildCell(const SentGroupInvitation& invitation) {
    const User& invitedPlayer = *invitation.toUser;
    return {
        {"data_identifier", invitation.inviteId},
        {"expire_time", LocalizationUtility::FormatFullTimeSpan(
                            TimeSyncStore::Instance().TimeRemained(double(invitation.expireDate)))},
        {"inviter_name_text", invitation.fromUsername},
        // The server sends the tag of the invited player's own group, but not its name.
        {"group_name_text", invitedPlayer.groupTag},
        {"player_name_text", invitedPlayer.username},
        {"avatar", AvatarWidgetPopulator::PopulateWidgetData(invitedPlayer.avatarId, /*context=*/invitation.toUser)},
        // The button that withdraws the invitation needs the invited player.
        {"invite_params", ListRef{invitation.toUser}}};
}

/// Whether the other player is a member of the player's group. Somebody who has only asked to join is not a member.
bool IsCrewmate(const OtherUser& player) {
    const Ref<UserGroupInfo>& membership = player.groupInfo;
    // Without a membership record there is no role to check, so the group id of the user decides
    // alone.
    if (!membership)
        return GroupService::IsMyGroup(player.user->groupId);
    // Both conditions must hold. Somebody with the same group id but the pending role gives false
    // here, so `ShowFoundPlayers` sets `can_invite` to true for them.
    return GroupService::IsMyGroup(membership->groupId) && membership->role != GroupService::GetPendingRole();
}

} // namespace

void GroupInvitationPopulator::Describe(Fields<GroupInvitationPopulator>& fields) {
    using Self = GroupInvitationPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("sentMessage", &Self::groupInviteSentSuccessMessage)
        .Add("unavailableMessage", &Self::groupInviteUnavailableMessage);
}

void GroupInvitationPopulator::RuntimeInitialize() {
    using Self = GroupInvitationPopulator;
    // This override replaces the base version, so without this call the base class would miss its
    // own initialization.
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_avatar_clicked", &Self::OnViewProfile);
    AddCallback("on_username_submit", &Self::OnUsernameEndEdit);
    AddCallback("on_username_changed", &Self::OnUsernameChanged);
    AddCallback("on_username_clear", &Self::OnUsernameClear);
    AddCallback("on_send_invite", &Self::OnSendGroupInvite);
    AddCallback("on_cancel", &Self::OnCancelInvite);
    // Makes the home button close all dialogs.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
}

void GroupInvitationPopulator::StartRuntimePopulating() {
    // `pageName` is appended to a common folder, so "TabPageWidget_InvitePending" becomes
    // "UI/Layouts/Group/cells/GroupInvite/TabPageWidget_InvitePending". `contents` is the
    // dictionary that the handlers fill later.
    const auto buildTab = [](const LocalizedString& title, const std::string& pageName, const DictionaryRef& contents) {
        return TabWidgetDataHelper(title, {.pageAddress = "UI/Layouts/Group/cells/GroupInvite/" + pageName,
                                           .tabAddress = "UI/Layouts/Shared/Cells/TabWidgetPink",
                                           .contents = contents})
            .GetWidgetData();
    };
    const ListRef tabs{buildTab("Sent Invitations", "TabPageWidget_InvitePending", sentInvitationContents),
                       buildTab("Search Players", "TabPageWidget_SearchPlayer", searchContents)};
    SetTabs(tabs);
    // Sets `player_list` and the empty state of the search tab before the player has searched for
    // anything.
    ShowFoundPlayers();
    // The first load has to happen here. `currentTabIndex` already starts as `INVITES`, so
    // `OnTabChanged` with index 0 sees no change and loads nothing.
    LoadSentInvitations();
}

void GroupInvitationPopulator::OnTabChanged(int selectedIndex) {
    TabMetricsViewPopulator::OnTabChanged(selectedIndex);
    // Stores the new index and returns the old one in one step. Going from 1 to 0 loads the
    // invitations again, while 0 to 1 and a repeated 0 don't.
    const int previousIndex = std::exchange(currentTabIndex, selectedIndex);
    if (selectedIndex != previousIndex && selectedIndex == INVITES)
        LoadSentInvitations();
}

void GroupInvitationPopulator::LoadSentInvitations() {
    const std::optional<int> groupId = GroupStore::Instance().activeGroupId.Val();
    if (!groupId)
        return;
    // Replaces the whole list with each answer. Emptiness is judged by the cells and not by the
    // packet, so a packet whose single invitation has no `toUser` gives `has_invites` as false.
    const auto onInvitations = [this](const Ref<GroupInvitePacket>& packet) {
        const CellList cells;
        for (const Ref<SentGroupInvitation>& invitation : packet->sentGroupInvites) {
            if (invitation->toUser)
                cells.Add(BuildCell(*invitation));
        }
        sentInvitationContents["pending_request_list"] = cells;
        sentInvitationContents["has_invites"] = !cells.IsEmpty();
        sentInvitationListStatus.SetIsEmpty(cells.IsEmpty());
    };
    // The same `call` must wrap both the success and the failure callback below, so that the list
    // status learns of either outcome. This method is also what gets repeated after a failure.
    const auto call = sentInvitationListStatus.TrackCall(
        /*repeatAfterFailure=*/{this, &GroupInvitationPopulator::LoadSentInvitations});
    GroupAPI::GetGroupInvitations(*groupId, {this, call.OnSuccess(onInvitations)}, {this, call.OnFailure()},
                                  /*retry=*/true);
}

void GroupInvitationPopulator::OnCancelInvite(const Ref<User>& user) {
    const std::optional<int> groupId = GroupStore::Instance().activeGroupId.Val();
    if (!groupId)
        return;
    // Takes any arguments, so one lambda fits both the success and the failure callback. The list
    // is loaded again in either case, because after a failure too the server's answer shows which
    // invitations still exist.
    const auto reload = [this](const auto&...) { LoadSentInvitations(); };
    GroupAPI::CancelInvite(*groupId, user->userId, {this, reload}, {this, reload}, /*retry=*/true);
}

// Keeps the typed name in the tab's dictionary and tells `search` about the edit. It doesn't call
// `Search`, which is left to `OnUsernameEndEdit`.
void GroupInvitationPopulator::OnUsernameChanged(const std::string& name) {
    searchContents["current_username"] = name;
    search.OnNameChanged();
    SetDirty();
}

void GroupInvitationPopulator::OnUsernameEndEdit(const std::string& name) {
    // Records the submitted name first, so that `current_username` matches the text that is
    // searched for.
    OnUsernameChanged(name);
    search.Search(name);
}

void GroupInvitationPopulator::OnUsernameClear() {
    // An empty name goes through the same path as typing, which also marks the view as dirty.
    // `Clear` then resets the search itself.
    OnUsernameChanged("");
    search.Clear();
}

// `search` receives this method as its callback, and the start of the view calls it too. It builds
// all cells anew from `Found()`, so nothing of an earlier result remains in the list.
void GroupInvitationPopulator::ShowFoundPlayers() {
    const CellList cells;
    for (const Ref<OtherUser>& player : search.Found()) {
        // `Add` returns the cell that is now in the list, so the preview data written to it below
        // becomes part of that cell.
        const DictionaryRef cell =
            cells.Add({{"data_identifier", player->user->userId}, {"can_invite", !IsCrewmate(*player)}});
        UserWidgetDataFactory::PopulateUserInvitePreview(cell, player->user);
    }
    searchContents["player_list"] = cells;
    playerListStatus.SetIsEmpty(cells.IsEmpty());
}

void GroupInvitationPopulator::OnSendGroupInvite(const Ref<User>& user) {
    const std::optional<int> groupId = GroupStore::Instance().activeGroupId.Val();
    const auto showToast = [](ToastType type, const std::string& message) {
        PelloryToastManager::Instance().ShowToastToPlayer(type, message);
    };
    // Unlike loading and cancelling, which return silently without a group, this tells the player
    // why nothing was sent.
    if (!groupId)
        return showToast(ToastType::Generic, groupInviteUnavailableMessage);
    // Copies the message and doesn't capture `this`, so the toast can appear even if the view has
    // been closed before the answer comes.
    const auto onSent = [showToast, message = groupInviteSentSuccessMessage](const Value&) {
        showToast(ToastType::GroupInviteSuccess, message);
    };
    // Shows the message that comes with the failure, where a success shows the configured text.
    const auto onRefused = [showToast](const Value&, const std::string& message) {
        showToast(ToastType::GroupInviteError, message);
    };
    GroupAPI::SendInvite(*groupId, user->userId, onSent, onRefused, /*retry=*/true);
}

// The avatar id comes first in the callback's arguments but isn't needed, because the profile is
// built from the user.
void GroupInvitationPopulator::OnViewProfile(int, const Ref<User>& user) {
    ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
}

// The class is in an unnamed namespace, so other source files can't name it. This constant adds it
// to the type registry when it is initialised.
const Registration groupInvitationPopulator([](TypeRegistry& types) { types.Add<GroupInvitationPopulator>(); });

} // namespace Pellory
