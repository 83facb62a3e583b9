/*
 * Evaluates a condition on the widget data when its key is reported as updated, and passes the
 * result first to the button and then to listeners.
 */
#include "ui/widgets/input/actionable_button_widget.h"

#include "runtime/fields.h"
#include "ui/controls/actionable_button.h"

namespace Nuvo {

void ActionableButtonWidget::Setup(const ListRef&) {
    ObserveKey<&ActionableButtonWidget::OnActionableDataUpdate>(actionableDataKey);
}

void ActionableButtonWidget::Describe(Fields<ActionableButtonWidget>& fields) {
    fields.Inherit<ButtonWidget>()
        .Add("key", &ActionableButtonWidget::actionableDataKey)
        .Add("button", &ActionableButtonWidget::button)
        .Add("onActionableUpdate", &ActionableButtonWidget::onActionableUpdate);
}

void ActionableButtonWidget::ConnectControl() {
    // The base class connects the normal click, and nothing here disconnects it while the
    // condition is false.
    ButtonWidget::ConnectControl();
    FindUnlessSet(button);
}

void ActionableButtonWidget::OnActionableDataUpdate() {
    const bool actionable = actionableDataKey.GetConditionalResult(*widgetModel);
    button->SetActionable(actionable);
    // Listeners get the old and the new state even if both are equal: a first result of false
    // gives (false, false).
    const bool wasActionable = std::exchange(oldActionableState, actionable);
    onActionableUpdate.Invoke(wasActionable, actionable);
}

} // namespace Nuvo
