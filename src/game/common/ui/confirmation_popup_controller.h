#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/ui/confirmation_popup_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The texts of a confirmation popup, which are defined in a data file.
struct ConfirmationPopupTemplate : Asset {
    LocalizedString title;
    LocalizedString messageTemplate;
    LocalizedString okButtonText;
    LocalizedString cancelButtonText;
    bool isDestructive = false;

    static void Describe(Fields<ConfirmationPopupTemplate>& fields);
};

/// Asks the player to confirm an action:
///
///     ConfirmationPopupController::Instance().Show(title, message, {this, &Shop::Sell}, LocalizedString("Sell"),
///         LocalizedString("Cancel"), {.isDestructive = true});
class ConfirmationPopupController : public SingletonBehaviour<ConfirmationPopupController> {
public:
    using ConfirmationPopupDictionary = Dictionary<ConfirmationPopupType, ViewLayerPair>;

    void Show(const std::string& title, const std::string& message, const Completion<>& onConfirm,
              const std::string& confirmText, const std::string& cancelText,
              const ConfirmationOptions& options = {}) const;
    void Show(const ConfirmationPopupTemplate& popupTemplate, const Completion<>& onConfirm,
              const ListRef& messageTemplateArgs = {}) const;
    /// Shows a popup of this type. `args` must come from `ConfirmationPopupPopulator::BuildArgs`. If there is no view
    /// for the type, this only logs an error, and the actions in `args` never run.
    void Show(ConfirmationPopupType type, const ListRef& args) const;

    static void Describe(Fields<ConfirmationPopupController>& fields);

    ConfirmationPopupDictionary popups;
};

} // namespace Pellory
