/*
 * Keeps a toggle and a `bool` in the widget data in step. Data changes go through `UpdateToggle`
 * to `SetToggle`, and changes of the toggle go through `OnToggleChanged` into the data and then to
 * the populator.
 */
#include "ui/widgets/input/toggle_widget.h"

#include "engine/controls/toggle.h"
#include "runtime/fields.h"

namespace Nuvo {

void ToggleWidget::Setup(const ListRef&) {
    ObserveKey<&ToggleWidget::UpdateToggle>(isOnDataKey);
}

void ToggleWidget::SetToggle(bool isOn) {
    // This check also ends the round trip: a value that `OnToggleChanged` has just stored already
    // matches the toggle, so showing it changes nothing.
    if (toggle->IsOn() == isOn)
        return;
    toggle->SetIsOn(isOn);
    onUpdated.Invoke(!isOn, isOn);
}

void ToggleWidget::OnToggleChanged(bool isOn) {
    StoreInWidgetData(isOnDataKey, isOn);
    if (!methodKey.empty())
        ReportChange(methodKey, argsDataKey.DictionaryKey(), isOn);
}

void ToggleWidget::Describe(Fields<ToggleWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &ToggleWidget::isOnDataKey)
        .Add("call", &ToggleWidget::methodKey)
        .Add("args", &ToggleWidget::argsDataKey)
        .Add("toggle", &ToggleWidget::toggle)
        .Add("onUpdated", &ToggleWidget::onUpdated);
}

void ToggleWidget::Wire(ToggleWidget& widget) {
    // Must come first, because the next line already uses the toggle.
    widget.FindUnlessSet(widget.toggle);
    widget.toggle->onValueChanged.Add({&widget, &ToggleWidget::OnToggleChanged});
}

void ToggleWidget::UpdateToggle(const Value& value) {
    // Without a value in the data, the toggle keeps its state.
    if (!value.IsNull())
        SetToggle(value.As<bool>());
}

} // namespace Nuvo
