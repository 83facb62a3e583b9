#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_hash.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct User;

/// The menu with actions on another player, such as adding them as a friend, blocking them or inviting them to the
/// crew.
class ProfileManageMenuChildPopulator final : public ViewWidgetPopulator {
public:
    /// The callbacks of the class that opens the menu. `onDismiss` runs when the menu closes, unless it is still
    /// loading. Each of the others runs when the server has carried out the action.
    struct Actions {
        Callback<> onUnfriend;
        Callback<> onBlock;
        Callback<> onDismiss;
        Callback<> onSendGroupInvite;
    };

    static ListRef BuildArgs(int userId, const Ref<User>& user, const Actions& actions = {});
    /// Opens the menu, or closes it if it is open. `menu` must be a field of the opener. It is set while the menu is
    /// open.
    static void Toggle(std::optional<ViewHash>& menu, const ViewWidgetPopulator& opener, const ViewLayerPair& view,
                       int userId, const Ref<User>& user, Actions actions = {});

    static void Describe(Fields<ProfileManageMenuChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void RefreshUser();
    void NotifyOpenerOnDismiss(TransitionType transition);

    void OnUnfriend();
    void OnBlock();
    void OnUnblock();
    void OnSendGroupInvite();
    /// Asks the player to confirm, and then runs the action and closes the menu. If the player declines, the menu stays
    /// open.
    void Confirm(const LocalizedString& title, const LocalizedString& message, const Completion<>& action,
                 bool isDestructive = true) const;

    LocalizedString unfriendConfirmationTitle = "Are you sure?";
    LocalizedString unfriendConfirmationMessage =
        "Existing chat messages will be removed after unfriending.\n\nDo you wish to continue?";
    LocalizedString blockConfirmationTitle = "Are you sure?";
    LocalizedString blockConfirmationMessage =
        "Existing chat messages will be removed after blocking.\n\nDo you wish to continue?";
    LocalizedString unblockConfirmationTitle = "Are you sure?";
    LocalizedString unblockConfirmationMessage = "Do you wish to continue?";
    LocalizedString sentInviteMessage = "You have sent a crew invite!";

    int userId = 0;
    Ref<User> user;
    Actions actions;
};

} // namespace Pellory
