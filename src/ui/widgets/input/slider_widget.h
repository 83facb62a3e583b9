#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Slider;
}

namespace Nuvo {

/// Sets the range and the value of a slider from a dictionary in the widget data. When the player moves the slider,
/// writes the new value into the dictionary and calls the populator.
class SliderWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<SliderWidget>& fields);
    static void Wire(SliderWidget& widget);

protected:
    void DropReferences() override { settings.reset(); }

private:
    void OnWidgetDataRootChanged(const Value& root);
    void ApplySetting(const Value* setting, std::string_view name, void (Slider::*setter)(float));
    void OnSliderValueChanged(float value);

    Handle<Slider> slider;
    /// The dictionary from which the slider's range and value were read. When the player moves the slider, the new
    /// value is written into it.
    std::optional<DictionaryRef> settings;
    WidgetDataKey rootDataKey;
    WidgetDataKey valueDataKey = "value";
    WidgetDataKey minValueDataKey = "min_value";
    WidgetDataKey maxValueDataKey = "max_value";
    std::string valueChangedMethodKey;
};

} // namespace Nuvo
