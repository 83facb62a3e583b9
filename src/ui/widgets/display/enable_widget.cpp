#include "ui/widgets/display/enable_widget.h"

#include "runtime/fields.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Nuvo {

void AbstractEnableWidget::Describe(Fields<AbstractEnableWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("target", &AbstractEnableWidget::targetObject)
        .Add("targetComponent", &AbstractEnableWidget::targetComponent);
}

void AbstractEnableWidget::Wire(AbstractEnableWidget& widget) {
    if (!widget.targetObject && !widget.targetComponent)
        widget.targetObject = &widget.Node();
    // Rejects a widget that could hide its own node and never show it again, because its model gets no data from the
    // parent while the node is hidden. If the XML names no model, the widget uses the nearest one, which is that of its
    // own node if there is one.
    const Handle<WidgetModel> ownModel = widget.GetComponent<WidgetModel>();
    const bool isOwnModelUsed = ownModel && (!widget.widgetModel || widget.widgetModel == ownModel);
    // A model with a `listenKey` reads its data from the parent, unless a populator on the same node provides the data.
    // In XML, the attribute `scope` creates such a model.
    const bool getsDataFromParent =
        isOwnModelUsed && !ownModel->listenKey.empty() && !widget.GetComponent<AbstractWidgetPopulator>();
    if (getsDataFromParent && widget.targetObject == &widget.Node())
        throw ArgumentError("A node cannot be shown by its own scope, which reads nothing while it is hidden");
}

void AbstractEnableWidget::SetTargetEnabled(bool enabled) {
    if (targetComponent)
        targetComponent->SetEnabled(enabled);
    if (targetObject)
        targetObject->SetActive(enabled);
}

void EnableWidget::Setup(const ListRef&) {
    ObserveCondition<&EnableWidget::UpdateTarget>(enabledDataKey, FirstTest::OnNextChange);
}

void EnableWidget::Describe(Fields<EnableWidget>& fields) {
    fields.Inherit<AbstractEnableWidget>().Add("key", &EnableWidget::enabledDataKey);
}

void EnableWidget::UpdateTarget() {
    if (!enabledDataKey.IsEmpty())
        SetTargetEnabled(TestCondition(/*nameInLog=*/"EnableWidget", enabledDataKey));
}

} // namespace Nuvo
