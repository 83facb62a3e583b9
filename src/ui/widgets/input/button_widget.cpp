/*
 * Turns a click on the node's button into a call of a populator callback with the configured
 * arguments.
 */
#include "ui/widgets/input/button_widget.h"

#include "engine/controls/button.h"
#include "runtime/fields.h"

namespace Nuvo {

void ButtonWidget::OnButtonClick() {
    if (methodKey.empty())
        return;
    // With `customTrigger`, a listener of `onButtonClicked` decides whether to call `Trigger`.
    if (!customTrigger)
        Trigger();
    // Comes after `Trigger`, so without `customTrigger` the callback has already been called when
    // listeners hear of the click.
    onButtonClicked.Invoke(this);
}

void ButtonWidget::Trigger() {
    // Copies `customArgs` into a new list, so adding the node leaves the field unchanged. Two
    // custom arguments and the node give a list of three.
    const ListRef extraArguments(std::vector<Value>(customArgs.begin(), customArgs.end()));
    if (includeTransformInArguments)
        extraArguments.Add(&Node());
    CallMethod(methodKey, argsDataKey.DictionaryKey(), extraArguments);
}

void ButtonWidget::Describe(Fields<ButtonWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("call", &ButtonWidget::methodKey)
        .Add("args", &ButtonWidget::argsDataKey)
        .Add("customArgs", &ButtonWidget::customArgs)
        .Add("includeTransformInArguments", &ButtonWidget::includeTransformInArguments)
        .Add("customTrigger", &ButtonWidget::customTrigger)
        .Add("onButtonClicked", &ButtonWidget::onButtonClicked);
}

void ButtonWidget::Wire(ButtonWidget& widget) {
    // This call is virtual, so a subclass's override decides what counts as a click.
    widget.ConnectControl();
}

void ButtonWidget::ConnectControl() {
    if (const Handle<Button> button = GetComponent<Button>())
        button->onClick.Add({this, &ButtonWidget::OnButtonClick});
}

} // namespace Nuvo
