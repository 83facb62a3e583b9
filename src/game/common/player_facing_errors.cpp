/*
 * Builds the two reactions to a failed remote call: telling the player about it, or quietly trying
 * again later. Both are returned as callbacks that own copies of what they need, because they run
 * after the function that made them has returned.
 */
#include "game/common/player_facing_errors.h"

#include "engine/frame/scheduler.h"
#include "foundation/localization/localized_string.h"
#include "game/boot/pellory_application.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/alert_popup_populator.h"
#include "net/remote_client_utility.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void ShowErrorMessageToPlayer(const std::string& message) {
    if (ViewManager* views = ViewManager::TryInstance())
        views->PresentView(PelloryViewConstants::Instance().viewAlertPopup,
                           AlertPopupPopulator::BuildArgs(LocalizedString("Error"), message, LocalizedString("Okay")));
}

RemoteFailureCallback<> GetPlayerFacingFailureCallback(RemoteFailureCallback<> additionalCallback) {
    return [additionalCallback](const Value& data, const std::string& message) {
        // The alert comes first, then the catch-up, and the caller's own callback last, with the
        // data and message passed on unchanged.
        ShowErrorMessageToPlayer(RemoteClientUtility::GetErrorMessage(data, message));
        PelloryApplication::CatchUpAfterRefusal(data);
        additionalCallback(data, message);
    };
}

RemoteFailureCallback<> RetryLater(const Callback<>& repeatCall) {
    return [repeatCall](const Value& data, const std::string&) {
        // The status 404 means that the requested thing doesn't exist, so the call isn't repeated. Other failures may
        // be temporary.
        const bool doesNotExist = data.Get(RemoteClientUtility::STATUS_KEY) == Value(404);
        // Several failures may arrive before the delay ends. The check keeps them from scheduling
        // the same call more than once.
        if (!doesNotExist && !Scheduler::IsScheduled(repeatCall))
            Scheduler::After(/*seconds=*/10, repeatCall);
    };
}

} // namespace Pellory
