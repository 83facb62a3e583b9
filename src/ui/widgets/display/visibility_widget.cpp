#include "ui/widgets/display/visibility_widget.h"

#include "runtime/fields.h"

namespace Nuvo {

void VisibilityWidget::Setup(const ValueList&) {
    if (!widgetModel || condition.IsEmpty())
        return;
    // A key is announced before the models beneath are refreshed, but a missing one is not announced at all.
    if (!condition.TestsPresence())
        ObserveKey<&VisibilityWidget::UpdateTarget>(condition);
    ObserveModel<&VisibilityWidget::UpdateTarget>();
    if (!widgetModel->Data().IsEmpty())
        UpdateTarget();
}

void VisibilityWidget::Describe(Fields<VisibilityWidget>& fields) {
    fields.Inherit<AbstractEnableWidget>()
        .Add("key", &VisibilityWidget::condition)
        .Add("differsFrom", &VisibilityWidget::differsFrom);
}

void VisibilityWidget::UpdateTarget() {
    const ValueDictionary& data = widgetModel->Data();
    if (!differsFrom.IsEmpty() && data.Get(condition.keyAsString) == data.Get(differsFrom.keyAsString))
        return SetTargetEnabled(false);
    const bool canTest = condition.TestsPresence() || widgetModel->ContainsKey(condition.keyAsString);
    SetTargetEnabled(canTest ? TestCondition("VisibilityWidget", condition)
                             : condition.conditionType == WidgetCondition::INVERTED);
}

} // namespace Nuvo
