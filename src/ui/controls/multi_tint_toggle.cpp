/*
 * Extends a toggle's look to additional graphics. Changes of the selection state and of the
 * toggle's value both end in `ShowState`, which picks the state to show, hands it to the base
 * class and then tints the additional graphics to match.
 */
#include "ui/controls/multi_tint_toggle.h"

#include "engine/canvas/graphic.h"
#include "runtime/fields.h"

namespace Nuvo {

void MultiTintToggle::Describe(Fields<MultiTintToggle>& fields) {
    fields.Inherit<Toggle>()
        .Add("usePressedStateAsToggle", &MultiTintToggle::looksPressedWhileOn)
        .Add("additionalGraphics", &MultiTintToggle::additionalTargetGraphics)
        .Add("colorOverrides", &MultiTintToggle::additionalTargetGraphicColorOverrides);
}

// The argument isn't needed, because `ShowState` asks `IsOn` itself.
void MultiTintToggle::ReapplySelectionState(bool) {
    ShowState(CurrentState(), /*instant=*/false);
}

void MultiTintToggle::OnStart() {
    Toggle::OnStart();
    onValueChanged.Add({this, &MultiTintToggle::ReapplySelectionState});
    // The listener reports only later changes, so the initial value has to be shown here.
    ReapplySelectionState(IsOn());
}

void MultiTintToggle::ShowState(SelectionState state, bool instant) {
    // With `looksPressedWhileOn`, a toggle that is on shows its pressed look without a fade, whatever the pointer does.
    if (IsOn() && looksPressedWhileOn) {
        // Replaced before the base class is called, so that the toggle and the additional graphics
        // show the same state.
        state = SelectionState::Pressed;
        instant = true;
    }
    Toggle::ShowState(state, instant);
    if (Transition() == SelectableTransition::ColorTint && Node().IsActiveInHierarchy())
        TintAdditionalGraphics(state, instant);
}

void MultiTintToggle::ClearStateInstantly() {
    // Tints directly instead of through `ShowState`, which would turn `Normal` into `Pressed` for
    // a toggle that is on with `looksPressedWhileOn`.
    TintAdditionalGraphics(SelectionState::Normal, /*instant=*/true);
    Toggle::ClearStateInstantly();
}

void MultiTintToggle::TintAdditionalGraphics(SelectionState state, bool instant) {
    const auto tint = [&](const Handle<Graphic>& graphic, const StateColors& tints) {
        if (graphic)
            graphic->CrossFadeColor(tints.For(state), instant ? 0 : tints.fadeDuration);
    };
    for (const Handle<Graphic>& graphic : additionalTargetGraphics)
        tint(graphic, Colors());
    // Each pair brings its own colours and its own fade duration, while the graphics above use
    // those of the toggle.
    for (const GraphicColorPair& pair : additionalTargetGraphicColorOverrides)
        tint(pair.graphic, pair.colors);
}

} // namespace Nuvo
