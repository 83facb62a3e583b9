#include "game/account/ui/status_change_popup_populator.h"

#include "foundation/localization/localized_string.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/status_message.h"
#include "game/common/toasts/pellory_toast_manager.h"

namespace Pellory {
namespace {

using Self = StatusChangePopupPopulator;

} // namespace

void Self::RuntimeInitialize() {
    AddCallback("on_input_received", &Self::OnInputReceived);
    AddCallback("on_change_status", &Self::OnChangeStatus);
    widgetData["change_enabled"] = true;
}

void Self::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_input_received", [] {});
    AddCallback("on_change_status", [] {});
}

void Self::StartRuntimePopulating() {
    // After a refusal it is shown again with what the player has typed.
    widgetData["current_message"] = currentStatusInput;
    SetDirty();
}

void Self::OnInputReceived(const std::string& text) {
    currentStatusInput = text;
}

void Self::OnChangeStatus(const std::string& text) {
    currentStatusInput = text;
    StatusAPI::SetStatusMessage(currentStatusInput,
                                {this, [this](const Ref<StatusMessage>& status) { OnChanged(*status); }},
                                PelloryApplication::GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void Self::OnChanged(const StatusMessage& status) {
    onSuccess.InvokeIfSet(status.message);
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, LocalizedString("Status Updated!"));
    DismissView();
}

} // namespace Pellory
