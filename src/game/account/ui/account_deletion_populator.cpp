/*
 * Drives the view in which players delete their account. `OnDelete` asks for confirmation,
 * `RequestDeletion` then calls the server, and `OnDeletionRequested` shows an alert whose button
 * restarts the game. Each step starts only from the callback of the one before, so nothing is
 * deleted without confirmation. Meanwhile `widgetData` tells the view whether to show the action
 * and whether the player still has active subscriptions.
 */
#include "game/account/ui/account_deletion_populator.h"

#include "engine/data/type_registry.h"
#include "game/account/model/account_deletion_api.h"
#include "game/boot/pellory_application.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/user_subscription_extension.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

void AccountDeletionPopulator::Describe(Fields<AccountDeletionPopulator>& fields) {
    using Self = AccountDeletionPopulator;
    // The names on the left are those used in data and differ from the members' names, so a member
    // can be renamed freely but a string can't.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("confirmTitle", &Self::confirmDeletionTitle)
        .Add("confirmMessage", &Self::confirmDeletionMessage)
        .Add("confirmButton", &Self::confirmDeletionButton)
        .Add("successTitle", &Self::requestDeletionSuccessTitle)
        .Add("successMessage", &Self::requestDeletionSuccessMessage)
        .Add("successButton", &Self::requestDeletionSuccessButton);
}

void AccountDeletionPopulator::RuntimeInitialize() {
    AddCallback("on_delete", &AccountDeletionPopulator::OnDelete);
}

void AccountDeletionPopulator::RuntimeSetup(const ListRef& args) {
    bool canDelete = false;
    // The argument is optional. Without it `canDelete` stays false and the action is hidden.
    ReadArguments(args, Optional(canDelete));
    widgetData["is_action_visible"] = canDelete;
}

void AccountDeletionPopulator::StartRuntimePopulating() {
    // The immediate call fills in `has_subscriptions` even if the subscriptions never change while
    // the view is open.
    CallNowAndOnChange(&AccountDeletionPopulator::OnSubscriptionsUpdate, StoreStore::Instance().userSubscriptions);
}

void AccountDeletionPopulator::OnSubscriptionsUpdate() {
    widgetData["has_subscriptions"] =
        std::ranges::any_of(StoreStore::Instance().userSubscriptions.Values(), [](const auto& subscription) {
            // Entries can be null, so this is checked before the dereference. With no entries at
            // all the result is false.
            return subscription && UserSubscriptionExtension::IsActive(*subscription);
        });
}

void AccountDeletionPopulator::OnDelete() {
    ConfirmationPopupController::Instance().Show(
        confirmDeletionTitle, confirmDeletionMessage, {this, &AccountDeletionPopulator::RequestDeletion},
        confirmDeletionButton, LocalizedString("Cancel"), {.isDestructive = true});
}

void AccountDeletionPopulator::RequestDeletion() {
    // A failure goes to the shared callback for player-facing errors. The view stays open and the
    // game isn't restarted.
    AccountDeletionAPI::RequestUserAccountDeletion({this, &AccountDeletionPopulator::OnDeletionRequested},
                                                   GetPlayerFacingFailureCallback(),
                                                   /*retry=*/true);
}

void AccountDeletionPopulator::OnDeletionRequested(const Value& /*answer*/) {
    // The button of this alert restarts the game even if this view has been closed meanwhile, because the account can't
    // be used any more.
    AlertPopupController::Instance().Show(requestDeletionSuccessTitle, requestDeletionSuccessMessage,
                                          requestDeletionSuccessButton, {this, &AccountDeletionPopulator::Restart});
}

void AccountDeletionPopulator::Restart() {
    DismissView();
    PelloryApplication::Restart();
}

const Registration accountDeletionPopulator([](TypeRegistry& types) { types.Add<AccountDeletionPopulator>(); });

} // namespace Pellory
