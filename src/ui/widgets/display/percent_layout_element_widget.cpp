/*
 * Passes a number from the widget data to a layout element as its percent. OnEnable and OnDisable
 * start and stop the observation, and UpdatePercent looks up the value, converts it and hands it
 * on. Problems with the data are logged and do not leave this class as exceptions of type Error.
 */
#include "ui/widgets/display/percent_layout_element_widget.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/controls/horizontal_percent_layout.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {

void PercentLayoutElementWidget::Setup(const ListRef&) {
    // The only report of a missing element. UpdatePercent skips a missing element silently, so
    // that the log does not repeat this with each change of the data.
    if (!element)
        Logging::LogError("[PercentLayoutElementWidget] {0} missing layout element!", GetObjectPath());
}

void PercentLayoutElementWidget::Describe(Fields<PercentLayoutElementWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &PercentLayoutElementWidget::contentDataKey)
        .Add("element", &PercentLayoutElementWidget::element);
}

void PercentLayoutElementWidget::Wire(PercentLayoutElementWidget& widget) {
    widget.FindUnlessSet(widget.element);
}

void PercentLayoutElementWidget::OnEnable() {
    ObserveKey<&PercentLayoutElementWidget::UpdatePercent>(contentDataKey);
}

void PercentLayoutElementWidget::OnDisable() {
    // The method and the key must be the same as in OnEnable, because they identify the
    // observation to stop.
    StopObservingKey<&PercentLayoutElementWidget::UpdatePercent>(contentDataKey);
}

void PercentLayoutElementWidget::UpdatePercent() {
    const Value* value = widgetModel->Data().Find(contentDataKey.keyAsString);
    // A missing key leaves the element at its last percent. This is logged even if there is no
    // element, because the key is checked first.
    if (!value)
        Logging::LogError("[PercentLayoutElementWidget] {0} Widget Data Key {1} not found in {2}[WidgetModel]",
                          GetObjectPath(), contentDataKey.keyAsString, widgetModel->Name());
    else if (element)
        element->SetPercent(ToPercent(*value));
}

float PercentLayoutElementWidget::ToPercent(const Value& value) const {
    try {
        return WidgetUtils::ToFloat(value);
    } catch (const Error&) {
        Logging::LogError("[PercentLayoutElementWidget]{0}-Couldn't cast percent {1} as float!", GetObjectPath(),
                          value);
        // Unlike a missing key, a value that can't be converted moves the element to 0, because
        // UpdatePercent passes on whatever is returned here.
        return 0;
    }
}

} // namespace Nuvo
