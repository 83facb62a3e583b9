/*
 * Translates the help desk's named events into calls of `HelpshiftManager`, and logs failed
 * logins. Events are dropped while the manager is gone or not yet initialized.
 */
#include "game/account/model/helpshift_events_listener.h"

#include "foundation/logging/logging.h"
#include "game/account/model/helpshift_manager.h"

namespace Pellory {

void HelpshiftEventsListener::HandleHelpshiftEvent(const std::string& eventName, const DictionaryRef& eventData) {
    if (!manager || !manager->IsHelpshiftAvailable())
        return;
    if (eventName == "widgetToggle")
        manager->ClearUnreadMessageCount();
    else if (eventName == "receivedUnreadMessageCount" && eventData.Get("count").Is<int64_t>())
        manager->UpdateUnreadMessageCount(eventData.Get("count").As<int64_t>());
}

void HelpshiftEventsListener::AuthenticationFailedForUser(HelpDeskAuthFailure reason) {
    Logging::LogError("Helpshift authentication failed for the following reason: {0}", reason);
}

} // namespace Pellory
