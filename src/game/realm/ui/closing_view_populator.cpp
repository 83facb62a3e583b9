#include "game/realm/ui/closing_view_populator.h"

namespace Pellory {

void ClosingViewPopulator::OnCreate() {
    ViewWidgetPopulator::OnCreate();
    if (const Handle<ViewController> controller = GetViewController())
        controller->AddDidTransitionEventListener({this, &ClosingViewPopulator::OnDidTransition});
}

void ClosingViewPopulator::OnDidTransition(TransitionType transition) {
    // Clears the callback before running it, so that it runs only once.
    if (transition == TransitionType::Dismiss)
        std::exchange(onDismissed, {}).InvokeIfSet();
}

} // namespace Pellory
