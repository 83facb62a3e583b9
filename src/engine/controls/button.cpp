/*
 * Turns a click or a submit into `onClick`, but only while the button is usable.
 */
#include "engine/controls/button.h"

#include "runtime/fields.h"

namespace Engine {

void Button::OnPointerClick(const PointerEvent&) {
    if (IsUsable())
        onClick.Invoke();
}

void Button::Describe(Fields<Button>& fields) {
    fields.Inherit<Selectable>().Add("onClick", &Button::onClick);
}

} // namespace Engine
