#pragma once

#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// Turns the name of a button's state into the flags "enabled", "actionable" and "highlighted".
class PelloryButtonChildWidgetPopulator : public ChildWidgetPopulator {
public:
    enum class ButtonState { DEFAULT, HIGHLIGHTED, UNACTIONABLE, DISABLED, HIGHLIGHTED_UNACTIONABLE };

    static constexpr const char* BUTTON_STATE_KEY = "button_state";
    static constexpr const char* BUTTON_PARAMS_KEY = "button_params";

    /// Returns the data that the parent populator must write under the key of the button.
    static DictionaryRef PopulateWidgetData(ButtonState buttonState, const DictionaryRef& buttonParams = {});

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;
};

} // namespace Pellory
