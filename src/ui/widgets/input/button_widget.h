#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Calls the populator when the button on its node is clicked.
class ButtonWidget : public Widget {
public:
    /// Handles a click on the button. Does nothing if `methodKey` is empty.
    void OnButtonClick();
    /// Calls the populator's callback `methodKey`. The arguments are the items of the list that the widget data has
    /// under `argsDataKey`, then `customArgs`, and then this node if `includeTransformInArguments` is true.
    void Trigger();

    static void Describe(Fields<ButtonWidget>& fields);
    static void Wire(ButtonWidget& widget);

    std::string methodKey;
    WidgetDataKey argsDataKey;
    std::vector<Handle<Component>> customArgs;
    bool includeTransformInArguments = false;
    /// If this is true, a click only invokes `onButtonClicked`. A listener of that event then decides whether to call
    /// `Trigger`.
    bool customTrigger = false;
    SceneEvent<Handle<ButtonWidget>> onButtonClicked{this};

protected:
    /// Makes the widget react to clicks on the button of its node. Subclasses can override this to react to something
    /// else.
    virtual void ConnectControl();
};

} // namespace Nuvo
