#pragma once

#include "ui/widgets/input/button_widget.h"

namespace Nuvo {

class ActionableButton;

/// Makes its button look disabled while a condition is false. A click still calls the populator.
class ActionableButtonWidget : public ButtonWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<ActionableButtonWidget>& fields);

    WidgetConditionDataKey actionableDataKey;
    Handle<ActionableButton> button;
    SceneEvent<bool, bool> onActionableUpdate{this};

protected:
    void ConnectControl() override;

private:
    void OnActionableDataUpdate();

    bool oldActionableState = false;
};

} // namespace Nuvo
