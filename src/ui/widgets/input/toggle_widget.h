#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Toggle;
}

namespace Nuvo {

/// Shows a `bool` from the widget data on a toggle, and calls the populator when the toggle changes. It does not call
/// the populator if the toggle changes only because its list row now shows another entry.
class ToggleWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    void SetToggle(bool isOn);
    void OnToggleChanged(bool isOn);

    static void Describe(Fields<ToggleWidget>& fields);
    static void Wire(ToggleWidget& widget);

    WidgetDataKey isOnDataKey;
    std::string methodKey;
    WidgetDataKey argsDataKey;
    Handle<Toggle> toggle;
    SceneEvent<bool, bool> onUpdated{this};

private:
    void UpdateToggle(const Value& value);
};

} // namespace Nuvo
