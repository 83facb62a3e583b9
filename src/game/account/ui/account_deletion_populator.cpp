#include "game/account/ui/account_deletion_populator.h"

#include "game/account/model/account_deletion_api.h"
#include "game/boot/pellory_application.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/user_subscription_extension.h"
#include "game/store/records/subscription.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Self = AccountDeletionPopulator;

} // namespace

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("confirmTitle", &Self::confirmDeletionTitle)
        .Add("confirmMessage", &Self::confirmDeletionMessage)
        .Add("confirmButton", &Self::confirmDeletionButton)
        .Add("successTitle", &Self::requestDeletionSuccessTitle)
        .Add("successMessage", &Self::requestDeletionSuccessMessage)
        .Add("successButton", &Self::requestDeletionSuccessButton);
}

void Self::RuntimeInitialize() {
    AddCallback("on_delete", &Self::OnDelete);
}

void Self::RuntimeSetup(const ValueList& args) {
    bool isActionVisible = false;
    ReadArguments(args, Optional(isActionVisible));
    widgetData["is_action_visible"] = isActionVisible;
}

void Self::StartRuntimePopulating() {
    KeepFilled(&Self::OnSubscriptionsUpdate, StoreStore::Instance().userSubscriptions);
}

void Self::OnSubscriptionsUpdate() {
    widgetData["has_subscriptions"] =
        std::ranges::any_of(StoreStore::Instance().userSubscriptions.Values(), [](const auto& subscription) {
            return subscription && UserSubscriptionExtension::IsActive(*subscription);
        });
}

void Self::OnDelete() {
    ConfirmationPopupController::Instance().Show(confirmDeletionTitle, confirmDeletionMessage,
                                                 {this, &Self::RequestDeletion}, confirmDeletionButton,
                                                 LocalizedString("Cancel"));
}

void Self::RequestDeletion() {
    AccountDeletionAPI::RequestUserAccountDeletion({this, &Self::OnDeletionRequested},
                                                   PelloryApplication::GetPlayerFacingFailureCallback(),
                                                   /*retry=*/true);
}

void Self::OnDeletionRequested(const Value& /*answer*/) {
    // Whatever has become of this view, the game must not go on as a player who is no more.
    AlertPopupController::Instance().Show(requestDeletionSuccessTitle, requestDeletionSuccessMessage,
                                          requestDeletionSuccessButton, {this, &Self::Restart});
}

void Self::Restart() {
    DismissView();
    PelloryApplication::Restart();
}

} // namespace Pellory
