#include "game/common/ui/confirmation_popup_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/timer_observations.h"

namespace Pellory {

ListRef ConfirmationPopupPopulator::BuildArgs(const std::string& title, const std::string& message,
                                              const Completion<>& onConfirm, const std::string& buttonText,
                                              const std::string& cancelButtonText, const ConfirmationOptions& options) {
    const DictionaryRef data = BuildWidgetData(title, message, buttonText,
                                               {options.extraMessage, options.imageAsset, options.imageDescription});
    data["costs"] = options.costs;
    data["cancel_btn_text"] = cancelButtonText.empty() ? Value() : Value(cancelButtonText);
    data["is_loss"] = options.isDestructive;
    // The popup updates the description with `getImageDescription`, if that is set.
    return {data, PackAction(onConfirm), PackAction(options.onDismiss), options.getImageDescription};
}

void ConfirmationPopupPopulator::RuntimeInitialize() {
    AddCallback("on_confirm", [this] {
        if (getImageDescription)
            RefreshImageDescription();
        CloseWith(confirmAction);
    });
}

void ConfirmationPopupPopulator::RuntimeSetup(const ListRef& args) {
    PopupPopulator::RuntimeSetup(args);
    ReadArguments(args, std::ignore, Optional(confirmAction), Optional(dismissAction), getImageDescription);
}

void ConfirmationPopupPopulator::StartRuntimePopulating() {
    PopupPopulator::StartRuntimePopulating();
    if (getImageDescription)
        CallNowAndOnChange(&ConfirmationPopupPopulator::RefreshImageDescription, TimerObservations::Ticks);
}

void ConfirmationPopupPopulator::CloseWith(Completion<> action) {
    // Clears both actions, so that only one of them can run. If `RefreshImageDescription` has closed the popup just
    // before "on_confirm" calls this, `confirmAction` was already cleared, and `action` does nothing.
    confirmAction = nullptr;
    dismissAction = nullptr;
    PopupPopulator::DismissView(); // This class's own `DismissView` would call `CloseWith` again.
    action();
}

void ConfirmationPopupPopulator::RefreshImageDescription() {
    const std::optional<std::string> description = getImageDescription();
    if (description)
        widgetData["image_description"] = *description;
    else
        DismissView();
}

const Registration confirmationPopupPopulator([](TypeRegistry& types) { types.Add<ConfirmationPopupPopulator>(); });

} // namespace Pellory
