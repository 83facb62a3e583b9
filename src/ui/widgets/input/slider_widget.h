#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Slider;
}

namespace Nuvo {

/// Takes a slider's range and value from a dictionary, and reports every change of the value. It writes
/// the value back, so that a refresh, or the next row object to show the entry, finds it as the player left it.
class SliderWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<SliderWidget>& fields);
    static void Wire(SliderWidget& widget);

protected:
    void DropReferences() override { settings.reset(); }

private:
    void OnWidgetDataRootChanged(const Value& root);
    void Apply(const Value* setting, std::string_view name, void (Slider::*set)(float));
    void OnSliderValueChanged(float value);

    Handle<Slider> slider;
    /// What it shows.
    std::optional<ValueDictionary> settings;
    WidgetDataKey rootDataKey;
    WidgetDataKey valueDataKey = "value";
    WidgetDataKey minValueDataKey = "min_value";
    WidgetDataKey maxValueDataKey = "max_value";
    std::string valueChangedMethodKey;
};

} // namespace Nuvo
