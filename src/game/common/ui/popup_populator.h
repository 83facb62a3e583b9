#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// What a popup may show besides its message. An empty text is null in the widget data.
struct PopupExtras {
    std::string extraMessage = {};
    std::string imageAsset = {};
    std::string imageDescription = {};
};

/// What alerts and confirmations share: the first argument is their widget data. Its texts may hold
/// markup, so what a player wrote goes through `PlayerText::Escape` first.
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
