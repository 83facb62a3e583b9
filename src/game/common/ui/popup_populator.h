#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The optional parts of a popup. An empty text becomes null in the widget data.
struct PopupExtras {
    /// A text below the message. It may contain rich text tags, except in popups of the type
    /// `ConfirmationPopupType::Currency`.
    std::string extraMessage = {};
    std::string imageAsset = {};
    std::string imageDescription = {};
};

/// Base of the populators for alerts and confirmations. The first argument of these views is their widget data.
class PopupPopulator : public ViewWidgetPopulator {
protected:
    static DictionaryRef BuildWidgetData(const std::string& title, const std::string& message,
                                         const std::string& buttonText, const PopupExtras& extras);
    static Value PackAction(const Completion<>& action) { return action ? Value::Box(action) : Value(); }

    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    DictionaryRef widgetDataArgs;
};

} // namespace Pellory
