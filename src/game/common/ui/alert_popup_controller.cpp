/*
 * Opens alert popups: the overload that takes texts packs them into an argument list, and the
 * other presents the configured view with that list.
 */
#include "game/common/ui/alert_popup_controller.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void AlertPopupController::Show(const std::string& title, const std::string& message, const std::string& buttonText,
                                const Completion<>& closeAction, const PopupExtras& extras) const {
    Show(AlertPopupPopulator::BuildArgs(title, message, buttonText, closeAction, extras));
}

void AlertPopupController::Show(const ListRef& args) const {
    ViewManager::Instance().PresentView(alertViewLayerPair, args);
}

void AlertPopupController::Describe(Fields<AlertPopupController>& fields) {
    // The field's key is "popup", not the member's name, so the two must be kept matched here if
    // either is renamed.
    fields.Add("popup", &AlertPopupController::alertViewLayerPair);
}

const Registration alertPopupController([](TypeRegistry& types) { types.Add<AlertPopupController>(); });

} // namespace Pellory
