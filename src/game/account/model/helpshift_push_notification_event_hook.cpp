/*
 * Hands FCM and APNs tokens to `HelpshiftManager`, waiting once if the manager doesn't exist yet.
 */
#include "game/account/model/helpshift_push_notification_event_hook.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/account/model/helpshift_manager.h"
#include "runtime/text.h"

namespace Pellory {

void HelpshiftPushNotificationEventHook::Describe(Fields<HelpshiftPushNotificationEventHook>& fields) {
    fields.Add("waitDelay", &HelpshiftPushNotificationEventHook::waitDelay);
}

void HelpshiftPushNotificationEventHook::OnTokenReceived(const std::string& token) {
    if (IsBlank(token))
        return;
    // A newer token cancels the wait of an older one, which could otherwise be registered last.
    StopAllRoutines();
    StartRoutine(Register(token));
}

// Takes the token by value, because the caller's string may be gone when the routine resumes.
Routine HelpshiftPushNotificationEventHook::Register(std::string token) {
    if (!HelpshiftManager::TryInstance())
        co_await Seconds(waitDelay);
    // Looks the manager up again, since it may have appeared during the wait.
    if (HelpshiftManager* manager = HelpshiftManager::TryInstance())
        manager->UpdatePushToken(token);
    else
        Logging::LogWarning("{0}: There is no help desk to take the push token", Logging::GetLogPrefix(this));
}

const Registration helpshiftPushNotificationEventHook([](TypeRegistry& types) {
    types.Add<HelpshiftPushNotificationEventHook>();
});

} // namespace Pellory
