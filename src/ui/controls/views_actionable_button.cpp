/*
 * Combines the button's selection state with the `actionable` flag, and hands both to
 * `DisplayState` when either changes or the button is enabled.
 */
#include "ui/controls/views_actionable_button.h"

#include "runtime/fields.h"

namespace Nuvo::Views {

void ActionableButton::SetActionable(bool value) {
    if (actionable == value)
        return;
    actionable = value;
    DisplayState(CurrentState(), actionable);
}

void ActionableButton::OnPointerClick(const PointerEvent& event) {
    // The other branch bypasses the base class, so it has to check `IsUsable` itself.
    if (actionable)
        Button::OnPointerClick(event);
    else if (IsUsable())
        unactionableEvent.Invoke();
}

void ActionableButton::ShowState(SelectionState state, bool instant) {
    Button::ShowState(state, instant);
    DisplayState(state, actionable);
}

void ActionableButton::OnEnable() {
    Button::OnEnable();
    // Runs before `DisplayState`, so that a subclass can prepare what it draws with.
    InitializeState();
    DisplayState(CurrentState(), actionable);
}

void ActionableButton::OnDisable() {
    // Mirrors `OnEnable`: the subclass cleans up before the base class is disabled.
    ClearState();
    Button::OnDisable();
}

void ActionableButton::Describe(Fields<ActionableButton>& fields) {
    fields.Inherit<Button>()
        .Add("actionable", &ActionableButton::actionable)
        .Add("onUnactionable", &ActionableButton::unactionableEvent);
}

} // namespace Nuvo::Views
