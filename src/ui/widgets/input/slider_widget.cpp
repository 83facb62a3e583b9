/*
 * Keeps a slider and a dictionary in the widget data in step. When the root value changes, the
 * range and the value are read from the dictionary and applied to the slider. When the slider
 * changes, its value goes back into the same dictionary and then to the populator. `settings`
 * links the two directions: while it is empty, slider changes are not written back.
 */
#include "ui/widgets/input/slider_widget.h"

#include "engine/controls/slider.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {

void SliderWidget::Setup(const ListRef&) {
    ObserveKey<&SliderWidget::OnWidgetDataRootChanged>(rootDataKey);
    slider->onValueChanged.Add({this, &SliderWidget::OnSliderValueChanged});
}

void SliderWidget::Describe(Fields<SliderWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &SliderWidget::rootDataKey)
        .Add("valueKey", &SliderWidget::valueDataKey)
        .Add("minValueKey", &SliderWidget::minValueDataKey)
        .Add("maxValueKey", &SliderWidget::maxValueDataKey)
        .Add("call", &SliderWidget::valueChangedMethodKey)
        .Add("slider", &SliderWidget::slider);
}

void SliderWidget::Wire(SliderWidget& widget) {
    widget.FindUnlessSet(widget.slider);
}

void SliderWidget::OnWidgetDataRootChanged(const Value& root) {
    if (!root.IsDictionary())
        return Logging::LogError("[SliderWidget]{0}-Couldn't cast value: {1} as dict!", GetObjectPath(), root);
    // Forgets the old dictionary before the range changes. The new range may change the slider's value, and
    // `OnSliderValueChanged` would write that value into the old dictionary.
    settings.reset();
    const DictionaryRef newSettings = root.AsDictionary();
    // The range comes before the value, because a slider limits its value to its range. If the old
    // range is 0 to 1 and the new one 0 to 10, a value of 5 set first could end up as 1.
    ApplySetting(newSettings.Find(minValueDataKey.keyAsString), "min-value", &Slider::SetMinValue);
    ApplySetting(newSettings.Find(maxValueDataKey.keyAsString), "max-value", &Slider::SetMaxValue);
    ApplySetting(newSettings.Find(valueDataKey.keyAsString), "value", &Slider::SetValue);
    // Set last, so that changes caused by the setters above are not written into the new
    // dictionary either.
    settings = newSettings;
}

void SliderWidget::ApplySetting(const Value* setting, std::string_view name, void (Slider::*setter)(float)) {
    // A missing entry is not an error: the slider keeps what it has for this setting.
    if (!setting)
        return;
    if (WidgetUtils::HasNumberForm(*setting))
        (*slider.*setter)(WidgetUtils::ToFloat(*setting));
    else
        Logging::LogError("[SliderWidget]{0}-Couldn't cast {1}: {2} as float!", GetObjectPath(), name, *setting);
}

void SliderWidget::OnSliderValueChanged(float value) {
    // Stores the value before the call below, so that the populator finds it in the dictionary.
    if (settings)
        settings->Set(valueDataKey.keyAsString, value);
    if (!valueChangedMethodKey.empty())
        ReportChange(valueChangedMethodKey, /*argsKey=*/{}, value);
}

} // namespace Nuvo
