/*
 * Adds the account types to the registry that it is given: the help desk classes, the populators
 * of the account views, and the controllers for store reviews and the Apple login. `Add` calls are
 * chained, so one statement registers a group of related types. `AppleLoginController` also has
 * two of its methods registered by name.
 */
#include "game/account/account_registration.h"

#include "engine/data/type_registry.h"
#include "game/account/model/helpshift_badge_data_source.h"
#include "game/account/model/helpshift_manager.h"
#include "game/account/model/helpshift_push_notification_event_hook.h"
#include "game/account/ui/account_deletion_populator.h"
#include "game/account/ui/apple_login_controller.h"
#include "game/account/ui/avatar_selection_view_populator.h"
#include "game/account/ui/link_display_setting.h"
#include "game/account/ui/log_list_populator.h"
#include "game/account/ui/name_change_popup_populator.h"
#include "game/account/ui/nuvo_id_populator.h"
#include "game/account/ui/settings_populator.h"
#include "game/account/ui/status_change_popup_populator.h"
#include "game/account/ui/store_review_controller.h"

namespace Pellory {

void RegisterAccountTypes(TypeRegistry& registry) {
    registry.Add<HelpshiftManager>().Add<HelpshiftBadgeDataSource>().Add<HelpshiftPushNotificationEventHook>();
    registry.Add<LinkDisplaySetting>().Add<NuvoIdPopulator>();
    registry.Add<AvatarSelectionViewPopulator>().Add<NameChangePopupPopulator>().Add<StatusChangePopupPopulator>();
    registry.Add<SettingsPopulator>().Add<AccountDeletionPopulator>().Add<LogListPopulator>();
    registry.Add<StoreReviewController>();
    // The method names are plain strings, which the compiler can't check against their users.
    // After renaming a C++ method, keep its string.
    registry.Add<AppleLoginController>()
        .Method("AttemptLink", &AppleLoginController::AttemptLink)
        .Method("AppleLogin", &AppleLoginController::AppleLogin);
}

} // namespace Pellory
