/*
 * Carries an alert's close action from the caller to the moment its view is dismissed. `BuildArgs`
 * packs it behind the widget data, `RuntimeSetup` unpacks it, and the transition listener runs it.
 */
#include "game/common/ui/alert_popup_populator.h"

#include "engine/data/type_registry.h"

namespace Pellory {

ListRef AlertPopupPopulator::BuildArgs(const std::string& title, const std::string& message,
                                       const std::string& buttonText, const Completion<>& closeAction,
                                       const PopupExtras& extras) {
    return {BuildWidgetData(title, message, buttonText, extras), PackAction(closeAction)};
}

void AlertPopupPopulator::RuntimeInitialize() {
    GetViewController()->AddDidTransitionEventListener({this, &AlertPopupPopulator::OnViewDismiss});
}

void AlertPopupPopulator::RuntimeSetup(const ListRef& args) {
    PopupPopulator::RuntimeSetup(args);
    // Skips the widget data in first place. The close action is optional, so a list without it is
    // accepted.
    ReadArguments(args, std::ignore, Optional(closeAction));
}

void AlertPopupPopulator::OnViewDismiss(TransitionType transition) {
    // Other transitions must not use up the action, because it runs only once.
    if (transition == TransitionType::Dismiss)
        closeAction.RunOnce();
}

const Registration alertPopupPopulator([](TypeRegistry& types) { types.Add<AlertPopupPopulator>(); });

} // namespace Pellory
