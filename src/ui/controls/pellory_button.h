#pragma once

#include "ui/controls/views_actionable_button.h"

namespace Nuvo {

/// The standard button of the game. Its content moves down while the button is pressed.
class PelloryButton : public Views::ActionableButton {
public:
    static void Describe(Fields<PelloryButton>& fields);

protected:
    void DisplayState(SelectionState state, bool isActionable) override;

private:
    /// The part of the button that moves while the button is pressed, or null. Other code must not change its anchored
    /// position, because the button sets it.
    Handle<RectTransform> contentTransform;
    Vector2 normalOffset{0, 4};
    Vector2 pressedOffset;
};

} // namespace Nuvo
