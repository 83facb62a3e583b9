/*
 * Backs a popup in which the player types a new status message and submits it. Typed text is kept
 * in `currentStatusInput`, and submitting sends it through `StatusAPI`. Only the success path,
 * `OnStatusChanged`, reports to the opener and dismisses the view; after a failure nothing here
 * closes it.
 */
#include "game/account/ui/status_change_popup_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/model/status_message.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"

namespace Pellory {

void StatusChangePopupPopulator::RuntimeInitialize() {
    AddCallback("on_input_received", [this](const std::string& text) { currentStatusInput = text; });
    AddCallback("on_change_status", &StatusChangePopupPopulator::OnChangeStatus);
    widgetData["change_enabled"] = true;
}

void StatusChangePopupPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    // Binds the same two names to empty handlers, so that typing and submitting have no effect in
    // the designer.
    AddCallback("on_input_received", [] {});
    AddCallback("on_change_status", [] {});
}

void StatusChangePopupPopulator::StartRuntimePopulating() {
    // Fills the input field with the current motto, or with the text that the player had typed before another view
    // covered this one.
    widgetData["current_message"] = currentStatusInput;
    SetDirty();
}

void StatusChangePopupPopulator::OnChangeStatus(const std::string& text) {
    // Takes the submitted text as the truth, so the field and the request agree even if the last
    // input event held something else.
    currentStatusInput = text;
    StatusAPI::SetStatusMessage(currentStatusInput,
                                {this, [this](const Ref<StatusMessage>& status) { OnStatusChanged(*status); }},
                                GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void StatusChangePopupPopulator::OnStatusChanged(const StatusMessage& status) {
    // Passes on the message from the reply, not the typed text, so the opener gets what the server
    // returned.
    onSuccess.InvokeIfSet(status.message);
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, LocalizedString("Status Updated!"));
    DismissView();
}

const Registration statusChangePopupPopulator([](TypeRegistry& types) { types.Add<StatusChangePopupPopulator>(); });

} // namespace Pellory
