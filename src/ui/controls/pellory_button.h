#pragma once

#include "ui/controls/views_actionable_button.h"

namespace Nuvo {

/// The game's button, whose content drops while it is pressed.
class PelloryButton : public Views::ActionableButton {
public:
    static void Describe(Fields<PelloryButton>& fields);

protected:
    void DisplayState(SelectionState state, bool isActionable) override;

private:
    /// May be null. The button owns its anchored position.
    Handle<RectTransform> contentTransform;
    Vector2 normalOffset{0, 4};
    Vector2 pressedOffset;
};

} // namespace Nuvo
