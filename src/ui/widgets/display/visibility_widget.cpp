#include "ui/widgets/display/visibility_widget.h"

#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {
namespace {

bool HasNothingToShow(const Value& value) {
    static const Value nothing[] = {nullptr, "", ListRef(), DictionaryRef()};
    return std::ranges::count(nothing, value) > 0;
}

} // namespace

void VisibilityWidget::Setup(const ListRef&) {
    if (!widgetModel || condition.IsEmpty())
        return;
    // When the data changes, `HideIfConditionFails` runs before the widgets that observe single keys of the model, and
    // `UpdateTarget` after them. So the target is hidden before these widgets change, and shown after that.
    widgetModel->observableWidgetData.ObserveDiff({this, &VisibilityWidget::HideIfConditionFails});
    ObserveModel<&VisibilityWidget::UpdateTarget>();
    if (HasData())
        UpdateTarget();
}

// Hides the target immediately if the condition is false now. The data may have changed while this widget was inactive,
// but the notification may come only in the next frame.
void VisibilityWidget::OnEnable() {
    if (widgetModel && !condition.IsEmpty() && HasData())
        HideIfConditionFails(/*changes=*/{});
}

void VisibilityWidget::Describe(Fields<VisibilityWidget>& fields) {
    fields.Inherit<AbstractEnableWidget>()
        .Add("key", &VisibilityWidget::condition)
        .Add("differsFrom", &VisibilityWidget::keyToDifferFrom);
}

// Returns whether the model has received data. Its first transaction does not count, because the model's constructor
// causes it.
bool VisibilityWidget::HasData() const {
    return widgetModel->observableWidgetData.TransactionCount() > 1;
}

bool VisibilityWidget::IsConditionMet() const {
    const DictionaryRef& data = widgetModel->Data();
    const Value& value = data.Get(condition.keyAsString);
    if (!keyToDifferFrom.IsEmpty() && value == data.Get(keyToDifferFrom.keyAsString))
        return false;
    // A missing or empty value only meets a negated condition, such as "!ready" or "!hero?".
    const bool isNegated =
        condition.conditionType == WidgetCondition::INVERTED || condition.conditionType == WidgetCondition::UNDEFINED;
    if (HasNothingToShow(value))
        return isNegated;
    return TestCondition(/*nameInLog=*/"VisibilityWidget", condition);
}

void VisibilityWidget::HideIfConditionFails(const Dictionary<std::string, Value>&) {
    if (!IsConditionMet())
        SetTargetEnabled(false);
}

void VisibilityWidget::UpdateTarget() {
    SetTargetEnabled(IsConditionMet());
}

} // namespace Nuvo
