/*
 * Leads each request for a confirmation to one lookup: plain texts or a template become an
 * argument list, and the popup's type selects the view that receives it. The controller keeps no
 * record of open popups, since the actions travel inside the arguments.
 */
#include "game/common/ui/confirmation_popup_controller.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

// These strings are the keys in the data, and "message", "ok" and "cancel" differ from the names
// of their fields. Changing a string breaks data that uses it.
void ConfirmationPopupTemplate::Describe(Fields<ConfirmationPopupTemplate>& fields) {
    fields.Add("title", &ConfirmationPopupTemplate::title)
        .Add("message", &ConfirmationPopupTemplate::messageTemplate)
        .Add("ok", &ConfirmationPopupTemplate::okButtonText)
        .Add("cancel", &ConfirmationPopupTemplate::cancelButtonText)
        .Add("isDestructive", &ConfirmationPopupTemplate::isDestructive);
}

void ConfirmationPopupController::Show(const std::string& title, const std::string& message,
                                       const Completion<>& onConfirm, const std::string& confirmText,
                                       const std::string& cancelText, const ConfirmationOptions& options) const {
    Show(options.type,
         ConfirmationPopupPopulator::BuildArgs(title, message, onConfirm, confirmText, cancelText, options));
}

void ConfirmationPopupController::Show(const ConfirmationPopupTemplate& popupTemplate, const Completion<>& onConfirm,
                                       const ListRef& messageTemplateArgs) const {
    // The values are inserted here because the next overload expects a finished message.
    const std::string message = FormatValues(std::string(popupTemplate.messageTemplate), messageTemplateArgs.Items());
    // Only `isDestructive` is taken from the template. The other options keep their defaults, so
    // the type is `Regular` and nothing runs on dismissal.
    Show(popupTemplate.title, message, onConfirm, popupTemplate.okButtonText, popupTemplate.cancelButtonText,
         {.isDestructive = popupTemplate.isDestructive});
}

void ConfirmationPopupController::Show(ConfirmationPopupType type, const ListRef& args) const {
    if (const ViewLayerPair* popup = popups.Find(type))
        ViewManager::Instance().PresentView(*popup, args);
    else
        Logging::LogError("Confirmation popup of type '{0}' cannot be found.", type);
}

void ConfirmationPopupController::Describe(Fields<ConfirmationPopupController>& fields) {
    // The views come from data, so a new `ConfirmationPopupType` also needs an entry here before
    // it can be shown.
    fields.Add("popups", &ConfirmationPopupController::popups);
}

const Registration confirmationPopupController([](TypeRegistry& types) {
    types.Add<ConfirmationPopupController>().Add<ConfirmationPopupTemplate>();
});

} // namespace Pellory
