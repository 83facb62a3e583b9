/*
 * Shows a menu of actions on one other player and carries them out. Toggle packs the player and
 * the opener's callbacks into a list with BuildArgs, and RuntimeSetup unpacks it. Refill derives
 * the flags of the view from the block, relationship and group stores and runs again when they
 * change, while RefreshUser fetches a fresh record of the player. Unfriending, blocking and
 * unblocking go through Confirm, which closes the menu once the player has agreed. Callbacks that
 * can outlive the menu hold copies of what they need.
 */
#include "game/profile/ui/profile_manage_menu_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/relationship_api.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/ui_relationship_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/user_widget_data_factory.h"
#include "game/core/api/user_api.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/core/stores/config_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// The player must be in a group and have the right to accept members, and the other player must
// not be blocked. This only decides what the view offers; OnSendGroupInvite looks up the group
// itself.
bool CanInvite(int userId) {
    return ConfigStore::Config().groupInviteEnabled && !BlockStoreUtils::IsBlockedUser(userId) &&
           GroupService::IsInGroup() && GroupService::HasPermission(GroupRolePower::ACCEPT_JOIN);
}

} // namespace

// The order must match ReadArguments in RuntimeSetup, which reads the list by position.
ListRef ProfileManageMenuChildPopulator::BuildArgs(int userId, const Ref<User>& user, const Actions& actions) {
    return {userId, user, actions.onUnfriend, actions.onBlock, actions.onDismiss, actions.onSendGroupInvite};
}

// Toggle sets onDismiss itself, so one that the opener passes in is replaced.
void ProfileManageMenuChildPopulator::Toggle(std::optional<ViewHash>& menu, const ViewWidgetPopulator& opener,
                                             const ViewLayerPair& view, int userId, const Ref<User>& user,
                                             Actions actions) {
    if (menu) {
        // Copied, because the next step empties the opener's field.
        const ViewHash openMenu = *menu;
        // `onDismiss` also resets `menu`, but a menu that is still loading doesn't run it.
        menu.reset();
        return ViewManager::Instance().DismissView(openMenu);
    }
    // `menu` is a field of the opener, so it exists whenever this callback runs.
    actions.onDismiss = {&opener, [&menu] { menu.reset(); }};
    menu = ViewManager::Instance().PresentChildView(view.viewAddress, *opener.GetViewController(), /*position=*/{},
                                                    BuildArgs(userId, user, actions));
}

void ProfileManageMenuChildPopulator::RuntimeInitialize() {
    using Self = ProfileManageMenuChildPopulator;
    // The lambda reads the id when the button is clicked, so the value from RuntimeSetup counts.
    AddCallback("on_friend", [this] { UIRelationshipService::AddFriend(userId); });
    AddCallback("on_unfriend", &Self::OnUnfriend);
    AddCallback("on_block", &Self::OnBlock);
    AddCallback("on_unblock", &Self::OnUnblock);
    AddCallback("on_cancel_request", [this] { UIRelationshipService::CancelRequest(userId); });
    AddCallback("on_send_group_invite", &Self::OnSendGroupInvite);
    GetViewController()->AddWillTransitionEventListener({this, &Self::NotifyOpenerOnDismiss});
}

void ProfileManageMenuChildPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, userId, user, actions.onUnfriend, actions.onBlock, actions.onDismiss,
                  actions.onSendGroupInvite);
}

void ProfileManageMenuChildPopulator::StartRuntimePopulating() {
    // Watches just this player's entries, plus the group's info, so that the flags follow a block,
    // a friend request or a change of group while the menu is open.
    CallNowAndOnChange(&ProfileManageMenuChildPopulator::Refill, KeyIn(BlockStore::Instance().blockedUsers, userId),
                       KeyIn(RelationshipStore::Instance().followed, userId), GroupStore::Instance().groupInfo);
    RefreshUser();
}

void ProfileManageMenuChildPopulator::RefreshUser() {
    const auto onAnswer = [this](const Ref<OtherUserPacket>& answer) {
        // An answer without a user keeps the record that the opener passed in.
        if (!answer->otherUser || !answer->otherUser->user)
            return;
        user = answer->otherUser->user;
        Refill();
        SetDirty();
    };
    // `retry` repeats the call a few times if no answer arrives. If it still fails, `RetryLater` usually makes it again
    // after some seconds.
    UserAPI::GetOtherUserPacket(userId, {this, onAnswer},
                                RetryLater({this, &ProfileManageMenuChildPopulator::RefreshUser}), /*retry=*/true);
}

void ProfileManageMenuChildPopulator::Refill() {
    const Ref<Relationship> relationship = RelationshipStore::Instance().followed.Get(userId);
    // `user` is null if the menu was opened before the profile had loaded.
    UserWidgetDataFactory::PopulateUserPreview(widgetData, user ? user : New<User>());
    // Without an entry for the player, this flag and the next are false.
    widgetData["is_friend"] = relationship && RelationshipExtension::IsFriend(*relationship);
    widgetData["has_sent_request"] = relationship && RelationshipExtension::HasOutgoingFriendRequest(*relationship);
    widgetData["is_blocked"] = BlockStoreUtils::IsBlockedUser(userId);
    widgetData["can_send_group_invite"] = CanInvite(userId);
    // Stays false until a user record is there.
    widgetData["is_crewmate"] = user && GroupService::IsMyGroup(user->groupId);
}

void ProfileManageMenuChildPopulator::NotifyOpenerOnDismiss(TransitionType transition) {
    // The listener hears of other transitions too, and only a dismissal may clear the opener's
    // hash.
    if (transition == TransitionType::Dismiss)
        actions.onDismiss.InvokeIfSet();
}

void ProfileManageMenuChildPopulator::OnUnfriend() {
    // Friendship means following in both directions, so both are broken.
    Confirm(unfriendConfirmationTitle, unfriendConfirmationMessage, [id = userId, onUnfriend = actions.onUnfriend] {
        // The menu is already closed when the server answers, so this callback must not use `this`.
        RelationshipAPI::BreakRelationship(
            id, /*bidirectional=*/true, [onUnfriend](const Value&) { onUnfriend.InvokeIfSet(); },
            GetPlayerFacingFailureCallback(), /*retry=*/true);
    });
}

void ProfileManageMenuChildPopulator::OnBlock() {
    Confirm(blockConfirmationTitle, blockConfirmationMessage,
            [id = userId, onBlock = actions.onBlock] { UIRelationshipService::Block(id, onBlock); });
}

// The popup isn't marked as destructive, unlike those for unfriending and blocking, and no
// callback of the opener is run.
void ProfileManageMenuChildPopulator::OnUnblock() {
    Confirm(
        unblockConfirmationTitle, unblockConfirmationMessage, [id = userId] { UIRelationshipService::Unblock(id); },
        /*isDestructive=*/false);
}

void ProfileManageMenuChildPopulator::Confirm(const LocalizedString& title, const LocalizedString& message,
                                              const Completion<>& action, bool isDestructive) const {
    // Holds the hash of the view rather than the view itself, so it doesn't touch the menu object
    // if that has closed while the popup was open. The action starts before the menu closes, and
    // the menu doesn't wait for the server.
    const auto onConfirm = [action, menu = GetViewController()->viewHash] {
        action();
        ViewManager::Instance().DismissView(menu);
    };
    ConfirmationPopupController::Instance().Show(title, message, onConfirm, LocalizedString("OK"),
                                                 LocalizedString("Cancel"), {.isDestructive = isDestructive});
}

// Asks for no confirmation and leaves the menu open, so the result is shown as a toast.
void ProfileManageMenuChildPopulator::OnSendGroupInvite() {
    // There may be no active group by the time of the tap, and then nothing is sent.
    const std::optional<int> groupId = GroupStore::Instance().activeGroupId.Val();
    if (!groupId)
        return;
    // Captures copies, since the answer can arrive after the menu is gone.
    const auto onSuccess = [onSent = actions.onSendGroupInvite, message = sentInviteMessage](const Value&) {
        onSent.InvokeIfSet();
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::GroupInviteSuccess, message);
    };
    const auto onFailure = [](const Value&, const std::string& message) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::GroupInviteError, message);
    };
    GroupAPI::SendInvite(*groupId, userId, onSuccess, onFailure, /*retry=*/true);
}

void ProfileManageMenuChildPopulator::Describe(Fields<ProfileManageMenuChildPopulator>& fields) {
    using Self = ProfileManageMenuChildPopulator;
    // Lets data replace the default texts of the popups and of the toast.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("unfriendTitle", &Self::unfriendConfirmationTitle)
        .Add("unfriendMessage", &Self::unfriendConfirmationMessage)
        .Add("blockTitle", &Self::blockConfirmationTitle)
        .Add("blockMessage", &Self::blockConfirmationMessage)
        .Add("unblockTitle", &Self::unblockConfirmationTitle)
        .Add("unblockMessage", &Self::unblockConfirmationMessage)
        .Add("sentInviteMessage", &Self::sentInviteMessage);
}

const Registration profileManageMenuChildPopulator([](TypeRegistry& types) {
    types.Add<ProfileManageMenuChildPopulator>();
});

} // namespace Pellory
