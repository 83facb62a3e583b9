#include "game/common/player_facing_errors.h"

#include "engine/frame/routine.h"
#include "foundation/localization/localized_string.h"
#include "game/boot/pellory_application.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/alert_popup_populator.h"
#include "net/remote_client_utility.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

Routine RunLater(Callback<> ask) {
    co_await Seconds(10);
    ask();
}

} // namespace

void ShowErrorMessageToPlayer(const std::string& message) {
    if (ViewManager* views = ViewManager::TryInstance())
        views->PresentView(PelloryViewConstants::Instance().viewAlertPopup,
                           AlertPopupPopulator::BuildArgs(LocalizedString("Error"), message, LocalizedString("Okay")));
}

RemoteFailureCallback<> GetPlayerFacingFailureCallback(RemoteFailureCallback<> additionalCallback) {
    return [additionalCallback](const Value& data, const std::string& message) {
        ShowErrorMessageToPlayer(RemoteClientUtility::GetErrorMessage(data, message));
        PelloryApplication::CatchUpAfterRefusal(data);
        additionalCallback(data, message);
    };
}

RemoteFailureCallback<> AskAgainLater(Callback<> ask) {
    return
        [ask = std::move(ask)](const Value&, const std::string&) { RunningRoutine::Start(ask.Owner(), RunLater(ask)); };
}

} // namespace Pellory
