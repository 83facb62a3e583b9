#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Explains what deleting the account means. If `canDelete` is true, the player can also request this here.
class AccountDeletionPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(bool canDelete) { return {canDelete}; }

    static void Describe(Fields<AccountDeletionPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnSubscriptionsUpdate();
    void OnDelete();
    void RequestDeletion();
    void OnDeletionRequested(const Value& answer);
    void Restart();

    LocalizedString confirmDeletionTitle = "Are you sure?";
    LocalizedString confirmDeletionMessage =
        "You will not be able to log in to your account after you request deletion.";
    LocalizedString confirmDeletionButton = "I'm sure";
    LocalizedString requestDeletionSuccessTitle = "Deletion Requested";
    LocalizedString requestDeletionSuccessMessage =
        "Your account has been deactivated and will be deleted within 14 days. \n\nYou can now close the App.";
    LocalizedString requestDeletionSuccessButton = "Okay";
};

} // namespace Pellory
