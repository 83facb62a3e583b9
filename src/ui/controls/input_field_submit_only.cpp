/*
 * Passes the end of an edit on to the bound event only if the player submitted the text, and then
 * clears the field if `clearOnSubmit` is set.
 */
#include "ui/controls/input_field_submit_only.h"

#include "engine/input/event_system.h"
#include "runtime/fields.h"

namespace Nuvo {

void InputFieldSubmitOnly::Describe(Fields<InputFieldSubmitOnly>& fields) {
    fields.Inherit<InputField>()
        .Add("onEndEdit", &InputFieldSubmitOnly::boundEndEdit)
        .Add("clearOnSubmit", &InputFieldSubmitOnly::clearOnSubmit);
}

void InputFieldSubmitOnly::OnStart() {
    InputField::OnStart();
    // Without a bound event, nothing is relayed, and `clearOnSubmit` has no effect either.
    if (!boundEndEdit.IsEmpty())
        onEndEdit.Add({this, &InputFieldSubmitOnly::RelayIfSubmitted});
}

void InputFieldSubmitOnly::RelayIfSubmitted(std::string submitted) {
    if (EventSystem::IsChangingSelection() || WasCanceled() || !IsActiveAndEnabled())
        return;
    boundEndEdit.Invoke(std::move(submitted));
    if (clearOnSubmit)
        SetText("");
}

} // namespace Nuvo
