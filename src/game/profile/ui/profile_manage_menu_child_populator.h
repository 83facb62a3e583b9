#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_hash.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct User;

/// The menu over another player's profile: to befriend, block or invite them.
class ProfileManageMenuChildPopulator final : public ViewWidgetPopulator {
public:
    /// What the opener wants to hear. `onDismiss` runs once, however the menu was closed; the others run when the
    /// server has done it.
    struct Actions {
        Callback<> onUnfriend;
        Callback<> onBlock;
        Callback<> onDismiss;
        Callback<> onSendGroupInvite;
    };

    static ValueList BuildArgs(int userId, const Ref<User>& user, const Actions& actions = {});
    /// For a button that opens the menu and closes it again. `menu` belongs to the opener, and is set while it is open.
    static void Toggle(std::optional<ViewHash>& menu, const ViewWidgetPopulator& opener, const ViewLayerPair& view,
                       int userId, const Ref<User>& user, Actions actions = {});

    static void Describe(Fields<ProfileManageMenuChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void RefreshUser();
    void TellOpener(TransitionType transition);

    void OnUnfriend();
    void OnBlock();
    void OnUnblock();
    void OnSendGroupInvite();
    /// The menu closes only if the player agrees.
    void Confirm(const LocalizedString& title, const LocalizedString& message, const Completion<>& action,
                 bool isLoss = true) const;

    LocalizedString unfriendConfirmationTitle = "Are you sure?";
    LocalizedString unfriendConfirmationMessage =
        "Existing chat messages will be removed after unfriending.\n\nDo you wish to continue?";
    LocalizedString blockConfirmationTitle = "Are you sure?";
    LocalizedString blockConfirmationMessage =
        "Existing chat messages will be removed after blocking.\n\nDo you wish to continue?";
    LocalizedString confirmationTitle = "Are you sure?";
    LocalizedString unblockConfirmationMessage = "Do you wish to continue?";
    LocalizedString sentInviteMessage = "You have sent a crew invite!";

    int userId = 0;
    Ref<User> user;
    Actions actions;
};

} // namespace Pellory
