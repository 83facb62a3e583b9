#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Slider;
}

namespace Nuvo {

/// Takes a slider's range and value from a dictionary, and reports every change of the value. It
/// empties the dictionary, so that later refreshes leave the slider where the player put it.
class SliderWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<SliderWidget>& fields);
    static void Wire(SliderWidget& widget);

private:
    void OnWidgetDataRootChanged(const Value& root);
    void Apply(const Value* setting, std::string_view name, void (Slider::*set)(float));
    void OnSliderValueChanged(float value);

    Handle<Slider> slider;
    WidgetDataKey rootDataKey;
    WidgetDataKey valueDataKey = "value";
    WidgetDataKey minValueDataKey = "min_value";
    WidgetDataKey maxValueDataKey = "max_value";
    std::string valueChangedMethodKey;
};

} // namespace Nuvo
