#include "ui/widgets/display/visibility_widget.h"

#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {
namespace {

bool HasNothingToShow(const Value& value) {
    static const Value nothing[] = {nullptr, "", ValueList(), ValueDictionary()};
    return std::ranges::count(nothing, value) > 0;
}

} // namespace

void VisibilityWidget::Setup(const ValueList&) {
    if (!widgetModel || condition.IsEmpty())
        return;
    // What goes is hidden before anything beneath it hears of the new data, and what comes is shown when that is ready.
    widgetModel->observableWidgetData.ObserveDiff({this, &VisibilityWidget::HideInTime});
    ObserveModel<&VisibilityWidget::UpdateTarget>();
    if (HasData())
        UpdateTarget();
}

// What has changed while the page was closed may only be told in the next frame.
void VisibilityWidget::OnEnable() {
    if (widgetModel && !condition.IsEmpty() && HasData())
        HideInTime({});
}

void VisibilityWidget::Describe(Fields<VisibilityWidget>& fields) {
    fields.Inherit<AbstractEnableWidget>()
        .Add("key", &VisibilityWidget::condition)
        .Add("differsFrom", &VisibilityWidget::differsFrom);
}

// The first version is the model's own, before it has any data.
bool VisibilityWidget::HasData() const {
    return widgetModel->observableWidgetData.TransactionCount() > 1;
}

bool VisibilityWidget::IsMet() const {
    const ValueDictionary& data = widgetModel->Data();
    const Value& value = data.Get(condition.keyAsString);
    if (!differsFrom.IsEmpty() && value == data.Get(differsFrom.keyAsString))
        return false;
    if (HasNothingToShow(value))
        return condition.conditionType == WidgetCondition::INVERTED ||
               condition.conditionType == WidgetCondition::UNDEFINED;
    return TestCondition("VisibilityWidget", condition);
}

void VisibilityWidget::HideInTime(const Dictionary<std::string, Value>&) {
    if (!IsMet())
        SetTargetEnabled(false);
}

void VisibilityWidget::UpdateTarget() {
    SetTargetEnabled(IsMet());
}

} // namespace Nuvo
