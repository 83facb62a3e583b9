/*
 * Connects an engine text field to the input handling of the base class. `Setup` subscribes to the
 * field's events, while the setters work in the other direction: they change the field and
 * announce the old and the new value. `inputField` must be set by then, by the view or by `Wire`,
 * because the other methods use it without a check.
 */
#include "ui/widgets/input/input_widget.h"

#include "engine/text/input_field.h"
#include "runtime/fields.h"

namespace Nuvo {

void InputWidget::Setup(const ListRef& arguments) {
    AbstractInputWidget::Setup(arguments);
    inputField->onValueChanged.Add({this, &InputWidget::OnFieldChanged});
    // The key is checked only here, so setting it after `Setup` does not add the listener.
    if (!onEndEditMethodKey.empty())
        inputField->onEndEdit.Add({this, &InputWidget::OnFieldEditEnded});
}

std::string InputWidget::GetText() const {
    return inputField->GetText();
}

void InputWidget::SetText(const std::string& text) {
    const std::string previous = GetText();
    if (text == previous)
        return;
    inputField->SetText(text);
    onTextUpdated.Invoke(previous, text);
}

void InputWidget::SetInteractable(bool interactable) {
    if (inputField->Interactable() == interactable)
        return;
    inputField->SetInteractable(interactable);
    // The check above has shown that the states differ, so the old one is the opposite of the new
    // one.
    onInteractableUpdated.Invoke(!interactable, interactable);
}

void InputWidget::Describe(Fields<InputWidget>& fields) {
    fields.Inherit<AbstractInputWidget>()
        .Add("field", &InputWidget::inputField)
        .Add("onTextUpdated", &InputWidget::onTextUpdated)
        .Add("onInteractableUpdated", &InputWidget::onInteractableUpdated);
}

void InputWidget::Wire(InputWidget& widget) {
    widget.FindUnlessSet(widget.inputField);
}

} // namespace Nuvo
