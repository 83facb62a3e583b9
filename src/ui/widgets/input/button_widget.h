#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Calls the populator when the button on its node is clicked.
class ButtonWidget : public Widget {
public:
    /// Does nothing without a method key.
    void OnButtonClick();
    /// The callback gets the list under `argsDataKey`, then `customArgs`, then perhaps this node.
    void Trigger();

    static void Describe(Fields<ButtonWidget>& fields);
    static void Wire(ButtonWidget& widget);

    std::string methodKey;
    WidgetDataKey argsDataKey;
    std::vector<Handle<Component>> customArgs;
    bool includeTransformInArguments = false;
    /// A click only raises `onButtonClicked`, whose listener decides whether to `Trigger`.
    bool customTrigger = false;
    SceneEvent<Handle<ButtonWidget>> onButtonClicked{this};

protected:
    /// Listens to whatever counts as its click.
    virtual void ConnectControl();
};

} // namespace Nuvo
