#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// What a popup may show besides its message. An empty text is null in the widget data.
struct PopupExtras {
    /// The only text that may hold markup.
    std::string extraMessage = {};
    std::string imageAsset = {};
    std::string imageDescription = {};
};

/// What alerts and confirmations share: the first argument is their widget data.
class PopupPopulator : public ViewWidgetPopulator {
protected:
    static ValueDictionary BuildWidgetData(const std::string& title, const std::string& message,
                                           const std::string& buttonText, const PopupExtras& extras);
    static Value PackAction(const Completion<>& action) { return action ? Value::Box(action) : Value(); }

    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    ValueDictionary widgetDataArgs;
};

} // namespace Pellory
