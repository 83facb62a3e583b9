/*
 * Links an input field and the widget data in both directions. UpdateText and UpdateInteractable
 * carry changes of the data to the field, and OnFieldChanged carries the user's text back. The
 * events for submitting, changing and the end of editing all go through Report, which calls the
 * method named in the matching field. Subclasses supply the access to the actual control.
 */
#include "ui/widgets/input/abstract_input_widget.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"

namespace Nuvo {

void AbstractInputWidget::Setup(const ListRef&) {
    ObserveKey<&AbstractInputWidget::UpdateText>(textDataKey);
    ObserveKey<&AbstractInputWidget::UpdateInteractable>(interactableDataKey);
}

void AbstractInputWidget::OnInputSubmitted() {
    Report("onInputSubmittedMethodKey", onInputSubmittedMethodKey, inputSubmittedArgsDataKey);
}

void AbstractInputWidget::OnValueChanged() {
    Report("onValueChangedMethodKey", onValueChangedMethodKey, valueChangedArgsDataKey);
}

void AbstractInputWidget::OnEndEdit() {
    Report("onEndEditMethodKey", onEndEditMethodKey, endEditArgsDataKey);
}

void AbstractInputWidget::Describe(Fields<AbstractInputWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &AbstractInputWidget::textDataKey)
        .Add("interactableKey", &AbstractInputWidget::interactableDataKey)
        .Add("submitCall", &AbstractInputWidget::onInputSubmittedMethodKey)
        .Add("submitArgs", &AbstractInputWidget::inputSubmittedArgsDataKey)
        .Add("changeCall", &AbstractInputWidget::onValueChangedMethodKey)
        .Add("changeArgs", &AbstractInputWidget::valueChangedArgsDataKey)
        .Add("endEditCall", &AbstractInputWidget::onEndEditMethodKey)
        .Add("endEditArgs", &AbstractInputWidget::endEditArgsDataKey);
}

// The text is stored before the callback runs, so the callback finds the new text in the widget
// data. If SetText makes the control report a change, the text already equals the data and is not
// stored again, which ends the circle.
void AbstractInputWidget::OnFieldChanged(const std::string& text) {
    // Stores the text only if it differs from the value in the widget data. Otherwise, a number in the data would be
    // replaced by a text with the same digits.
    if (!textDataKey.IsEmpty() && widgetModel->Data().Get(textDataKey.keyAsString).ToString() != text)
        StoreInWidgetData(textDataKey, text);
    // A callback for changes is optional. Without this check, Report would log an error each time
    // the text changes. Submitting and the end of editing have no such check, so a missing method
    // is logged for them.
    if (!onValueChangedMethodKey.empty())
        OnValueChanged();
}

void AbstractInputWidget::UpdateText() {
    if (const std::optional<Value> value = ReadKeyOrLogError(/*nameInLog=*/"InputWidget", textDataKey))
        SetText(value->ToString());
}

void AbstractInputWidget::UpdateInteractable() {
    // A missing key is logged, and the field stays as it was, enabled or disabled.
    if (const Value* value = widgetModel->Data().Find(interactableDataKey.keyAsString))
        SetInteractable(value->As<bool>());
    else
        LogProblem("AbstractInputWidget", Format("Widget Data Key {0} not found in {1}[WidgetModel]",
                                                 interactableDataKey, widgetModel->Name()));
}

// The text comes from the control at the time of the call, and not from the widget data, so it is
// current even if textDataKey is empty. The parameter fieldName is used only in the log.
void AbstractInputWidget::Report(std::string_view fieldName, const std::string& methodKey,
                                 const WidgetDataKey& argsKey) {
    if (methodKey.empty())
        Logging::LogError(this, "No {0} on input widget specified", fieldName);
    else
        ReportChange(methodKey, argsKey.DictionaryKey(), GetText());
}

} // namespace Nuvo
