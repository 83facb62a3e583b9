/*
 * Places the button's content at `pressedOffset` in the pressed state and at `normalOffset` in
 * every other state, whether or not the button is actionable.
 */
#include "ui/controls/pellory_button.h"

#include "runtime/fields.h"

namespace Nuvo {

void PelloryButton::DisplayState(SelectionState state, bool) {
    if (contentTransform)
        contentTransform->SetAnchoredPosition(state == SelectionState::Pressed ? pressedOffset : normalOffset);
}

void PelloryButton::Describe(Fields<PelloryButton>& fields) {
    fields.Inherit<Views::ActionableButton>()
        .Add("content", &PelloryButton::contentTransform)
        .Add("normalOffset", &PelloryButton::normalOffset)
        .Add("pressedOffset", &PelloryButton::pressedOffset);
}

} // namespace Nuvo
