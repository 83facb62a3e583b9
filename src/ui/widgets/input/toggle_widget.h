#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Toggle;
}

namespace Nuvo {

/// Shows a truth value on a toggle, and reports every change of the toggle but those of a row's rebinding.
class ToggleWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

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
