/*
 * Applies the state changes of a button to additional graphics. Both overrides let `Button` handle
 * the change first, then pass the state on to the two lists, and each entry ends in `Tint`. One
 * list uses the button's colours, the other brings its own colours and fade duration.
 */
#include "foundation/ui/multi_tint_button.h"

#include "engine/canvas/graphic.h"
#include "runtime/fields.h"

namespace Nuvo {
namespace {

// Null graphics are skipped, so a list may have empty entries.
void Tint(const Handle<Graphic>& graphic, const StateColors& colors, SelectionState state, bool instant) {
    if (graphic)
        graphic->CrossFadeColor(MultiTintButton::GetSelectionStateColor(state, colors),
                                instant ? 0 : colors.fadeDuration);
}

} // namespace

void MultiTintButton::StartAdditionalColorTweens(SelectionState state, bool instant) {
    for (const Handle<Graphic>& graphic : additionalTargetGraphics)
        Tint(graphic, Colors(), state, instant);
}

void MultiTintButton::StartAdditionalColorOverrideTweens(SelectionState state, bool instant) {
    for (const GraphicColorPair& pair : additionalTargetGraphicColorOverrides)
        Tint(pair.graphic, pair.colors, state, instant);
}

void MultiTintButton::ShowState(SelectionState state, bool instant) {
    Button::ShowState(state, instant);
    // The base class has already handled its own transition. The additional graphics only know
    // colours, so other transitions, and inactive nodes, leave them as they are.
    if (Transition() != SelectableTransition::ColorTint || !Node().IsActiveInHierarchy())
        return;
    StartAdditionalColorTweens(state, instant);
    StartAdditionalColorOverrideTweens(state, instant);
}

void MultiTintButton::ClearStateInstantly() {
    Button::ClearStateInstantly();
    // Resets the additional graphics without a fade, even on an inactive node, where `ShowState`
    // would return early.
    StartAdditionalColorTweens(SelectionState::Normal, /*instant=*/true);
    StartAdditionalColorOverrideTweens(SelectionState::Normal, /*instant=*/true);
}

void MultiTintButton::GraphicColorPair::Describe(Fields<GraphicColorPair>& fields) {
    fields.Add("graphic", &GraphicColorPair::graphic).Add("colors", &GraphicColorPair::colors);
}

// `ComponentExtension` copies only fields listed here, so a new field must be added to be copied.
void MultiTintButton::Describe(Fields<MultiTintButton>& fields) {
    fields.Inherit<Button>()
        .Add("graphics", &MultiTintButton::additionalTargetGraphics)
        .Add("colorOverrides", &MultiTintButton::additionalTargetGraphicColorOverrides);
}

} // namespace Nuvo
